#pragma once

#include "slots/core/Plaque.h"
#include "slots/core/RemoteCall.h"
#include "slots/core/SlotsActor.h"
#include "slots/store/PurchaseVO.h"

namespace zumo {

/// Sells a bonus game that is over once more: asks for its price, the player whether he wants it, and the store of the
/// device for his money.
class BonusReplay final : public SlotsActor {
public:
    using Ended = Callback<const Value&>;
    /// `bonus` is the server's record of the game that was played. `ended` is told, once, that of the bought one; or a
    /// missing one when he does not buy.
    void offer(Value bonus, Ended ended);
    /// Nobody waits for it any more. What he has paid for waits in the machine.
    void cleanUp() override;

private:
    void wait(bool waits);
    void onPrice(const Value& answer);
    void ask();
    void onAnswered(const std::string& button);
    void onBought(PurchaseEvent& event);
    void onNotBought(PurchaseEvent& event);
    void end(const Value& replay = {});

    Value _bonus;
    Ended _ended;
    Ref<PlaqueParamVO> _question;
    Ref<CoinsPackVO> _price;
    Ref<PurchaseVO> _purchase; ///< under way
    bool _waits = false;
};

} // namespace zumo
