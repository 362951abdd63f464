#pragma once

#include "runtime/device/NativeExtension.h"
#include "runtime/net/HttpClient.h"
#include "runtime/storage/SecretStore.h"

#include <deque>
#include <fstream>
#include <map>

namespace zumo {

/// Stands in for a phone with all its services, on any computer. Nothing leaves the machine and nothing of the machine
/// is told: ids are drawn once per installation.
///
/// What it was asked is written to the file "device/log" in the documents folder, one JSON object a line, and kept for
/// asked(). What must survive a restart (ids, notifications, open purchases, the social session) is kept beside it. Who
/// the player is in the social network outlives the game's data, as it does on a phone.
class LocalDevice final : public NativeDevice {
public:
    explicit LocalDevice(Folders folders);

    /// What the player does when the device asks him something. It takes him a second of real time.
    enum class Reply { yes, cancel, fail };
    struct Behaviour {
        Reply signIn = Reply::yes;
        Reply payment = Reply::yes;
        Reply socialRequest = Reply::yes; ///< invitations and posts
        bool canPay = true;
        bool hasVideo = true;
        int videoReward = 2500; ///< 0 when the video pays nothing
        /// Where the video service reports who has earned what, before it tells the game; empty for nowhere.
        std::string rewardAddress;
        std::string pushMessage; ///< the message that opened the application
        Value friends = Value::list();
        /// Texts that functions such as "getCountryCode" answer with.
        std::map<std::string, std::string, std::less<>> facts;
        bool isTablet = false;
        /// Signs purchases and what videos pay; the server must have the same. Drawn once per installation.
        std::string storeKey;
        /// Signs the sessions of the social network; the server must have the same. Drawn once per installation.
        std::string socialKey;
        /// Signs what the publisher's host says of its player; the same.
        std::string hostKey;
    };
    Behaviour behaviour;

    /// Called with false when the player leaves the game for another application, and with true when he comes back.
    std::function<void(bool)> onActive;
    /// Called with the address of a page that the game wants the player to see.
    std::function<void(const std::string& url)> onPage;

    /// Shows a video over everything else and tells whether the player has seen it to its end. Without it he sits
    /// through a second of nothing.
    std::function<void(std::function<void(bool)> ended)> playVideo;
    /// Shows a notification whose time has come: its title and its message.
    std::function<void(const std::string&, const std::string&)> notify;

    struct Call {
        std::string extension, function;
        Value arguments;
    };
    /// The latest calls of a function, oldest first.
    std::vector<Call> asked(std::string_view function) const;
    /// Records with title, tickerText, message, package and the time they are due: `at`, in ms since 1970.
    const Value& notifications() const { return _state["notifications"]; }

    bool has(std::string_view) const override { return true; }
    Value call(NativeExtension& caller, std::string_view function, const std::vector<Value>& arguments) override;

private:
    using Arguments = std::vector<Value>;
    struct Function;
    static const std::map<std::string_view, Function> functions;

    void note(const NativeExtension& caller, std::string_view function, const Arguments& arguments, int secret);
    void save();
    std::string id(std::string_view name);
    /// The player's id in the social network.
    std::string person();
    /// Says a status to whoever is still there to hear it.
    using Say = std::function<void(std::string code, std::string level)>;
    static Say sayTo(NativeExtension& caller);
    void afterASecond(NativeExtension& caller, std::function<void(const Say&)> call);
    void answerRequest(NativeExtension& caller);

    void write(const Value& line);
    void showDueNotifications();
    std::string keptKey(std::string_view name);
    void payForVideo(const Say& say);

    Value setNotification(NativeExtension&, const Arguments&);
    Value cancelNotifications(NativeExtension&, const Arguments&);
    Value registerForPush(NativeExtension&, const Arguments&);
    Value initSocial(NativeExtension&, const Arguments&);
    Value signIn(NativeExtension&, const Arguments&);
    Value signOut(NativeExtension&, const Arguments&);
    Value askGraph(NativeExtension&, const Arguments&);
    Value pay(NativeExtension&, const Arguments&);
    Value finishPurchase(NativeExtension&, const Arguments&);
    Value restorePurchases(NativeExtension&, const Arguments&);
    Value showVideo(NativeExtension&, const Arguments&);

    Folders _folders;
    Folder _folder;
    SecretStore _secrets;
    Value _state;
    std::string _person; ///< as the network's own application knows him
    std::ofstream _log;
    std::deque<Call> _calls;
    Ref<HttpClient> _http = make<HttpClient>(); ///< of the video service
};

} // namespace zumo
