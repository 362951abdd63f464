#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace zumo {

/// What the local social network says in its access tokens: whose session it is. It signs them, so that a server that
/// has the network's key need not ask it, and takes no other word for it.
struct SocialToken {
    std::string uid;
    std::string name;    ///< as the user is called there
    std::string session; ///< differs at every sign-in

    std::string signedWith(std::string_view key) const;
    /// Nothing for a token that was made with another key, or altered since. An empty key opens nothing.
    static std::optional<SocialToken> verified(std::string_view token, std::string_view key);
};

} // namespace zumo
