/*
 * Feeds the small records and formatting helpers with the mixed input they meet in practice and
 * compares what comes out. Startup parameters are merged from several sources, a stored account is
 * read back from settings, and catalogue entries arrive with numbers and texts interchanged. The
 * last test covers the texts shown to players: amounts, times and shortened names. The tests share
 * no state; each builds its own objects.
 */
#include "slots/core/Assets.h"
#include "slots/core/Formats.h"
#include "slots/core/GameState.h"
#include "slots/core/PopupRequests.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SlotsPlayer.h"
#include "slots/core/SoundEvents.h"
#include "slots/core/StartupParams.h"

#include "runtime/core/Json.h"
#include "tests/slots/MemorySettings.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

TEST(StartupParamsTest, DefaultsDeploymentAndServerInThatOrder) {
    auto injector = make<Injector>();
    auto environment = make<ZumoGameEnvironment>();
    environment->deployment = Value::record({{"amf_gateway_url", "http://here/amf"}, {"fb_appName", "Ours"}});
    injector->mapValue<ZumoGameEnvironment>(environment);
    auto params = injector->make<StartupParams>();
    // The deployment's values do not show until the first merge.
    EXPECT_EQ(params->text("fb_appName"), "");

    // The first merge lays these values over the deployment's, which lie over the built-in
    // defaults. Hence 0 switches enable_kochava off, while enable_playhaven, unmentioned here,
    // stays on.
    params->merge(Value::record({{"enable_kochava", 0}, {"app_maintenance", 1}, {"nothing", nullptr}}));
    EXPECT_EQ(params->text("amf_gateway_url"), "http://here/amf");
    EXPECT_EQ(params->text("fb_appName"), "Ours");
    EXPECT_FALSE(params->isOn("enable_kochava"));
    EXPECT_TRUE(params->isOn("app_maintenance"));
    EXPECT_TRUE(params->isOn("enable_playhaven"));
    EXPECT_FALSE(params->isOn("enable_social_bar"));
    // A null reads as empty text.
    EXPECT_EQ(params->text("nothing"), "");

    params->merge(Value::record({{"fb_appName", "Theirs"}}));
    EXPECT_FALSE(params->isOn("enable_kochava")) << "a second document brings no default back";
    EXPECT_EQ(params->text("fb_appName"), "Theirs");
}

TEST(StoredAccountTest, SurvivesWhateverTheSettingsHold) {
    // The last column is what the settings hold once the account has been read. Empty text and a
    // record without facebook_id are both replaced by an empty record; text that cannot be parsed
    // stays as it was.
    struct Case {
        std::string stored, zumo, after;
    } cases[] = {
        {"", "", R"({"zumo_id":"","facebook_id":""})"},
        {R"({"zumo_id":"7"})", "", R"({"zumo_id":"","facebook_id":""})"},
        {R"({"zumo_id":"7","facebook_id":""})", "7", R"({"zumo_id":"7","facebook_id":""})"},
        {"{broken", "", "{broken"},
    };
    for (auto& [stored, zumo, after] : cases) {
        auto settings = make<MemorySettings>();
        settings->values["device_user_cookie"] = stored;
        auto account = make<StoredAccount>(settings, StoredAccount::DEVICE_USER_COOKIE);
        EXPECT_EQ(account->zumoId, zumo);
        EXPECT_EQ(settings->values["device_user_cookie"], after);
    }
}

TEST(AssetTest, ReadsTheCatalogue) {
    // Numbers and texts are mixed on purpose: the id 5 must become "5", and the flag "0" must read
    // as false although it is a text that isn't empty.
    AssetVO packed(parseJson(R"({"id":5,"remote_url":"art/a.png","is_packed":1,"is_to_be_stored_in_device":"0",
                                 "version":"0","priority":"200","type":"image"})"));
    EXPECT_EQ(packed.id, "5");
    EXPECT_TRUE(packed.isPacked);
    EXPECT_FALSE(packed.cache);
    EXPECT_FALSE(packed.isVersionBased());
    EXPECT_EQ(packed.priority, AssetVO::PRIO_ROOM_SHEET);
    EXPECT_EQ(packed.key(), "55ad59d81d2e3650fc5af053494fd537");
    EXPECT_TRUE(AssetVO(parseJson(R"({"remote_url":"b"})")).isVersionBased()) << "only \"0\" means any version";
    EXPECT_EQ(fileType("x/Y.PNG"), FileType::image);
    // The ending is taken literally, so a query after it hides the type. Upper case, as above,
    // does no harm.
    EXPECT_EQ(fileType("x/y.png?v=2"), FileType::automatic);
}

TEST(PlayerEventsTest, AnswerIsNamedAfterTheRequest) {
    using Asked = UserModelUpdateEvent;
    using Answered = UserModelUpdatedEvent;
    EXPECT_EQ(Answered::answering(Asked::UPDATE_XP), Answered::XP_UPDATED);
    // A request from another event class finds its answer in the same way.
    EXPECT_EQ(Answered::answering(CoinsEvent::CREDIT), Answered::COINS_UPDATED);
    EXPECT_EQ(Answered::answering(Asked::INITIALIZE_USER_MODEL), Answered::USER_MODEL_INITIALIZED);
}

TEST(FormatsTest, WritesForPlayers) {
    EXPECT_EQ(formatUint(999), "999");
    // Negative numbers are accepted, whatever the name suggests.
    EXPECT_EQ(formatUint(-1234567), "-1,234,567");

    // Digits are cut, not rounded: 1299 gives 1.2K and 999999 gives 999.9K. A zero after the point
    // is dropped, so 1050 is 1K. Negative numbers are not shortened, and beyond T there is no
    // larger unit, hence 1500T.
    std::pair<double, std::string> cool[] = {
        {999, "999"},       {12.5, "12.5"},    {-5000, "-5000"},         {1050, "1K"},     {1299, "1.2K"},
        {999999, "999.9K"}, {1999999, "1.9M"}, {12345678901.0, "12.3B"}, {1.5e12, "1.5T"}, {1.5e15, "1500T"},
    };
    for (auto& [number, text] : cool) EXPECT_EQ(coolFormat(number), text);

    // Milliseconds, with the rest cut off: 59999 is 59 full seconds. Without the flag, minutes run
    // past 59, so 6000000 gives 100:00; with it, 3723 seconds split into 1 h, 2 min and 3 s.
    EXPECT_EQ(getTimeString(59999), "00:59");
    EXPECT_EQ(getTimeString(6000000), "100:00");
    EXPECT_EQ(getTimeString(3723000, true), "01:02:03");

    // The limit counts letters, not bytes: "Jö" is two letters but three bytes in UTF-8. "Ann Lee"
    // would fit into 10 and still loses its second word, whereas groups of digits stay while they
    // fit: "123 456" takes 7 of 8.
    std::tuple<std::string, std::size_t, std::string> names[] = {
        {"Ann Lee", 10, "Ann"},
        {"John Smith", 4, "John"},
        {"John Smith", 3, "Joh"},
        {"Jonathan", 6, "Jonath"},
        {"123 456 789", 8, "123 456"},
        {"Jörg", 2, "Jö"},
        {"", 5, ""},
    };
    for (auto& [name, letters, text] : names) EXPECT_EQ(restrictNameLength(name, letters), text);
}

} // namespace
} // namespace zumo
