/*
 * Builds what the server's parts share, in the order in which they need each other: options and
 * content, then the database, then the features that are made from these. The features stand
 * together in one object on the heap, and public references lead into it, so whoever uses one
 * needs only its own header. Those references are bound last, once that object exists.
 */
#include "server/core/Services.h"

#include "server/core/Journal.h"
#include "server/freeplays/FreePlays.h"
#include "server/friends/Circle.h"
#include "server/friends/Company.h"
#include "server/friends/Regulars.h"
#include "server/operator/Popups.h"
#include "server/reports/Reports.h"
#include "server/room/Seats.h"
#include "server/rounds/Rounds.h"
#include "server/rounds/SocialBars.h"
#include "server/startup/Notices.h"
#include "server/store/Catalogue.h"
#include "server/store/Credits.h"
#include "server/store/Replays.h"
#include "server/tournament/Tournaments.h"

namespace zumo::server {

struct Services::Features {
    // Gets a Services that is only half built. What is declared above `_features` can be used
    // here, but references such as `services.credits` are not bound yet.
    explicit Features(Services& services)
        : seats(services.database),
          reports(services.database),
          circle(services.database, services.content.friends()["gifts"]),
          regulars(services.content.friends()["people"]),
          company(services.database, services.options.seed),
          popups(services.database),
          freePlays(services.database),
          credits(services.database),
          catalogue(services.content.store(), services.content.friends()["gifts"], services.database),
          replays(services.database),
          tournaments(services.database),
          journal(services.options.log),
          notices(services.options.data) {}

    Seats seats;
    Reports reports;
    Circle circle;
    Regulars regulars;
    Company company;
    Popups popups;
    FreePlays freePlays;
    Credits credits;
    Catalogue catalogue;
    Replays replays;
    Tournaments tournaments;
    SocialBars socialBars;
    Rounds rounds;
    Journal journal;
    Notices notices;
};

// Content that the options bring along is shared, otherwise it is read from their folder.
// `content` refers into `pack`, which must therefore come before it and stay.
Services::Services(const Options& options)
    : options(options),
      pack(options.read ? options.read : std::make_shared<const Content>(options.content)),
      content(*pack),
      database(options.database()),
      players(database),
      speech(options),
      online(speech),
      _features(std::make_unique<Features>(*this)),
      catalogue(_features->catalogue),
      circle(_features->circle),
      company(_features->company),
      credits(_features->credits),
      freePlays(_features->freePlays),
      journal(_features->journal),
      notices(_features->notices),
      popups(_features->popups),
      regulars(_features->regulars),
      replays(_features->replays),
      reports(_features->reports),
      rounds(_features->rounds),
      seats(_features->seats),
      socialBars(_features->socialBars),
      tournaments(_features->tournaments) {}
// Stands here because the unique_ptr can delete Features only where that type is complete.
Services::~Services() = default;

} // namespace zumo::server
