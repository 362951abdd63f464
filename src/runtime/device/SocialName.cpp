/*
 * Derives a first and last name from a numeric id by using it as an index into two fixed word
 * lists. Nothing is stored, so the same id gives the same name only while both lists keep their
 * words, order and length.
 */
#include "runtime/device/SocialName.h"

#include "runtime/core/Value.h"

namespace zumo {

namespace {
// Names are kept for ever, and so is each word's place. First names are short enough for every list in a game.
constexpr const char* firstNames[] = {
    "Abby",  "Aiden", "Alba",  "Alma",  "Andy",  "Anton", "Arlo",  "Asher", "Ava",   "Basil", "Bea",   "Bella",
    "Blake", "Bryn",  "Caleb", "Cara",  "Casey", "Celia", "Chloe", "Clara", "Cleo",  "Cody",  "Colin", "Cora",
    "Dean",  "Della", "Derek", "Diana", "Dylan", "Eddie", "Eden",  "Elena", "Eli",   "Elmo",  "Elsa",  "Emil",
    "Emma",  "Enzo",  "Erin",  "Ethan", "Eva",   "Felix", "Fern",  "Flora", "Frank", "Gemma", "Gina",  "Grace",
    "Greta", "Hazel", "Heidi", "Henry", "Holly", "Ida",   "Iris",  "Isaac", "Ivy",   "Jade",  "Jenna", "Jesse",
    "Joel",  "Jonas", "Josie", "Jude",  "Julia", "Kai",   "Karl",  "Katie", "Keira", "Lara",  "Laura", "Lena",
    "Liam",  "Linus", "Lola",  "Lucas", "Mabel", "Mara",  "Max",   "Milo",  "Mona",  "Nadia", "Ned",   "Nina",
    "Nora",  "Oscar", "Owen",  "Paul",  "Polly", "Quinn", "Remy",  "Rhys",  "Rita",  "Robin", "Rory",  "Rosie",
    "Ruth",  "Sadie", "Sally", "Seth",  "Simon", "Sonia", "Tara",  "Tess",  "Toby",  "Uma",   "Vera",  "Viktor",
    "Wes",   "Willa", "Xenia", "Yara",  "Zack",  "Zelda"};

// Appending a word is a change too: the length is a divisor in socialNameOf(), so ids beyond the
// old length would get other names.
constexpr const char* lastNames[] = {
    "Ash",   "Bell", "Berry", "Birch",  "Bloom", "Brook", "Carter", "Clay",  "Cole",  "Cruz",  "Dale",
    "Drake", "Dunn", "Ellis", "Field",  "Finch", "Flynn", "Ford",   "Frost", "Gale",  "Grant", "Gray",
    "Green", "Hale", "Hart",  "Hayes",  "Heath", "Hill",  "Holt",   "Hunt",  "Jones", "Kane",  "Keen",
    "King",  "Lake", "Lane",  "Lark",   "Lee",   "Lowe",  "Marsh",  "Mills", "Moon",  "Moss",  "Nash",
    "North", "Page", "Park",  "Penn",   "Pike",  "Pond",  "Poole",  "Quill", "Reed",  "Rice",  "Rivers",
    "Rose",  "Rowe", "Shaw",  "Snow",   "Stone", "Swan",  "Tate",   "Vale",  "Vance", "Wade",  "Ward",
    "Webb",  "West", "Wilde", "Winter", "Wood",  "Wren",  "York",   "Young"};
} // namespace

// The remainder picks the first name and the quotient the last. With 114 first and 74 last names,
// 1000 gives 1000 % 114 = 88 and 1000 / 114 = 8, which is "Polly Cole". Neighbouring ids thus
// differ in the first name, and names repeat after 114 * 74 = 8436 ids. The cast to an unsigned
// type keeps both indexes in range even for a negative number.
std::string socialNameOf(std::string_view uid) {
    const auto number = static_cast<std::size_t>(whole(uid));
    return fmt::format("{} {}", firstNames[number % std::size(firstNames)],
                       lastNames[number / std::size(firstNames) % std::size(lastNames)]);
}

} // namespace zumo
