#pragma once

#include "server/core/Call.h"
#include "server/core/StagedAnswers.h"

namespace zumo::server {

/// Answers batches of remote calls, whichever road they take.
///
/// A call is done once: a batch that is sent again, or arrives twice, gets the answer that was given before. That holds
/// over a restart of the server, too, because the answer is kept together with what the call changed.
class Gateway {
public:
    Gateway(Services& services, StagedAnswers& staged);

    struct Reply {
        Value answer;
        Value staged; ///< whether it shall come late, or not at all, is for the road to see to
    };
    /// `via` names the road in the log. A batch that would keep everybody else waiting is a DataError.
    Reply answer(const Value& batch, std::string_view via);

private:
    struct Batch {
        std::int64_t sequence;
        double sentAt;
        bool isRetry;
        PlayerId player;
        std::string session;
    };
    Value answerOne(Batch& batch, int place, const Value& request, const Value& staged);
    /// Who sent the batch. Throws a Refusal unless he shows the session that his login opened.
    Player caller(const Batch& batch, const Value& parameters) const;
    Value play(Batch& batch, const Api& api, Player player, const Value& parameters, const Value& staged);
    std::optional<Value> givenBefore(const Batch& batch, int place, const std::string& request) const;
    void remember(const Batch& batch, int place, const std::string& request, const Value& entry);

    Services& _services;
    StagedAnswers& _staged;
    std::unordered_map<std::string_view, const Api*> _calls;
};

} // namespace zumo::server
