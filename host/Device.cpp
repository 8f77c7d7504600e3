/*
 * Answers questions about the machine and its surroundings: the user's language, the state of the
 * battery and the offsets of time zones. The zones come from a fixed table in the program, which
 * is turned into a hash map on first use, so that they don't depend on the zone data of the
 * system. The language comes from the environment variables and the battery from SDL, whose answer
 * is kept for a while. Under the virtual clock the battery isn't asked at all, which keeps such a
 * run independent of the machine.
 */
#include "host/Device.h"

#include "host/Clock.h"

#include <SDL_power.h>

#include <algorithm>
#include <cstdlib>
#include <thread>
#include <unordered_map>

namespace host::device {
namespace {

// One row holds the names that share an offset. Exactly one blank has to stand between two names:
// where a list is split over several literals, the blank ends the earlier piece, and without it
// two names would melt into one that nobody asks for.
struct Zones {
    // East of Greenwich is positive. The names of the form Etc/GMT+n have the opposite sign, so
    // "Etc/GMT+12" rightly stands at -720.
    std::int32_t minutes;  // standard offset from UTC
    std::string_view ids;  // separated by blanks
};

// clang-format off
constexpr Zones kZones[] = {
    {-720,
     "Etc/GMT+12"},
    {-660,
     "Etc/GMT+11 Pacific/Midway Pacific/Niue Pacific/Pago_Pago Pacific/Samoa US/Samoa"},
    {-600,
     "America/Adak America/Atka Etc/GMT+10 HST Pacific/Honolulu Pacific/Johnston Pacific/Rarotonga "
     "Pacific/Tahiti SystemV/HST10 US/Aleutian US/Hawaii"},
    {-570,
     "Pacific/Marquesas"},
    {-540,
     "AST America/Anchorage America/Juneau America/Nome America/Sitka America/Yakutat Etc/GMT+9 "
     "Pacific/Gambier SystemV/YST9 SystemV/YST9YDT US/Alaska"},
    {-480,
     "America/Dawson America/Ensenada America/Los_Angeles America/Metlakatla America/Santa_Isabel "
     "America/Tijuana America/Vancouver America/Whitehorse Canada/Pacific Canada/Yukon Etc/GMT+8 "
     "Mexico/BajaNorte PST PST8PDT Pacific/Pitcairn SystemV/PST8 SystemV/PST8PDT US/Pacific"},
    {-420,
     "America/Boise America/Cambridge_Bay America/Chihuahua America/Creston America/Dawson_Creek "
     "America/Denver America/Edmonton America/Hermosillo America/Inuvik America/Mazatlan "
     "America/Ojinaga America/Phoenix America/Shiprock America/Yellowknife Canada/Mountain Etc/GMT+7 "
     "MST MST7MDT Mexico/BajaSur Navajo PNT SystemV/MST7 SystemV/MST7MDT US/Arizona US/Mountain"},
    {-360,
     "America/Bahia_Banderas America/Belize America/Cancun America/Chicago America/Costa_Rica "
     "America/El_Salvador America/Guatemala America/Indiana/Knox America/Indiana/Tell_City "
     "America/Knox_IN America/Managua America/Matamoros America/Menominee America/Merida "
     "America/Mexico_City America/Monterrey America/North_Dakota/Beulah America/North_Dakota/Center "
     "America/North_Dakota/New_Salem America/Rainy_River America/Rankin_Inlet America/Regina "
     "America/Resolute America/Swift_Current America/Tegucigalpa America/Winnipeg CST CST6CDT "
     "Canada/Central Canada/Saskatchewan Chile/EasterIsland Etc/GMT+6 Mexico/General Pacific/Easter "
     "Pacific/Galapagos SystemV/CST6 SystemV/CST6CDT US/Central US/Indiana-Starke"},
    {-300,
     "America/Atikokan America/Bogota America/Cayman America/Coral_Harbour America/Detroit "
     "America/Eirunepe America/Fort_Wayne America/Grand_Turk America/Guayaquil America/Havana "
     "America/Indiana/Indianapolis America/Indiana/Marengo America/Indiana/Petersburg "
     "America/Indiana/Vevay America/Indiana/Vincennes America/Indiana/Winamac America/Indianapolis "
     "America/Iqaluit America/Jamaica America/Kentucky/Louisville America/Kentucky/Monticello "
     "America/Lima America/Louisville America/Montreal America/Nassau America/New_York America/Nipigon "
     "America/Panama America/Pangnirtung America/Port-au-Prince America/Porto_Acre America/Rio_Branco "
     "America/Thunder_Bay America/Toronto Brazil/Acre Canada/Eastern Cuba EST EST5EDT Etc/GMT+5 IET "
     "Jamaica SystemV/EST5 SystemV/EST5EDT US/East-Indiana US/Eastern US/Michigan"},
    {-270,
     "America/Caracas"},
    {-240,
     "America/Anguilla America/Antigua America/Aruba America/Asuncion America/Barbados "
     "America/Blanc-Sablon America/Boa_Vista America/Campo_Grande America/Cuiaba America/Curacao "
     "America/Dominica America/Glace_Bay America/Goose_Bay America/Grenada America/Guadeloupe "
     "America/Guyana America/Halifax America/Kralendijk America/La_Paz America/Lower_Princes "
     "America/Manaus America/Marigot America/Martinique America/Moncton America/Montserrat "
     "America/Port_of_Spain America/Porto_Velho America/Puerto_Rico America/Santiago "
     "America/Santo_Domingo America/St_Barthelemy America/St_Kitts America/St_Lucia America/St_Thomas "
     "America/St_Vincent America/Thule America/Tortola America/Virgin Antarctica/Palmer "
     "Atlantic/Bermuda Brazil/West Canada/Atlantic Chile/Continental Etc/GMT+4 PRT SystemV/AST4 "
     "SystemV/AST4ADT"},
    {-210,
     "America/St_Johns CNT Canada/Newfoundland"},
    {-180,
     "AGT America/Araguaina America/Argentina/Buenos_Aires America/Argentina/Catamarca "
     "America/Argentina/ComodRivadavia America/Argentina/Cordoba America/Argentina/Jujuy "
     "America/Argentina/La_Rioja America/Argentina/Mendoza America/Argentina/Rio_Gallegos "
     "America/Argentina/Salta America/Argentina/San_Juan America/Argentina/San_Luis "
     "America/Argentina/Tucuman America/Argentina/Ushuaia America/Bahia America/Belem "
     "America/Buenos_Aires America/Catamarca America/Cayenne America/Cordoba America/Fortaleza "
     "America/Godthab America/Jujuy America/Maceio America/Mendoza America/Miquelon America/Montevideo "
     "America/Paramaribo America/Recife America/Rosario America/Santarem America/Sao_Paulo "
     "Antarctica/Rothera Atlantic/Stanley BET Brazil/East Etc/GMT+3"},
    {-120,
     "America/Noronha Atlantic/South_Georgia Brazil/DeNoronha Etc/GMT+2"},
    {-60,
     "America/Scoresbysund Atlantic/Azores Atlantic/Cape_Verde Etc/GMT+1"},
    {0,
     "Africa/Abidjan Africa/Accra Africa/Bamako Africa/Banjul Africa/Bissau Africa/Casablanca "
     "Africa/Conakry Africa/Dakar Africa/El_Aaiun Africa/Freetown Africa/Lome Africa/Monrovia "
     "Africa/Nouakchott Africa/Ouagadougou Africa/Sao_Tome Africa/Timbuktu America/Danmarkshavn "
     "Antarctica/Troll Atlantic/Canary Atlantic/Faeroe Atlantic/Faroe Atlantic/Madeira "
     "Atlantic/Reykjavik Atlantic/St_Helena Eire Etc/GMT Etc/GMT+0 Etc/GMT-0 Etc/GMT0 Etc/Greenwich "
     "Etc/UCT Etc/UTC Etc/Universal Etc/Zulu Europe/Belfast Europe/Dublin Europe/Guernsey "
     "Europe/Isle_of_Man Europe/Jersey Europe/Lisbon Europe/London GB GB-Eire GMT GMT+0 GMT-0 GMT0 "
     "Greenwich Iceland Portugal UCT UTC Universal WET Zulu"},
    {60,
     "Africa/Algiers Africa/Bangui Africa/Brazzaville Africa/Ceuta Africa/Douala Africa/Kinshasa "
     "Africa/Lagos Africa/Libreville Africa/Luanda Africa/Malabo Africa/Ndjamena Africa/Niamey "
     "Africa/Porto-Novo Africa/Tunis Africa/Windhoek Arctic/Longyearbyen Atlantic/Jan_Mayen CET ECT "
     "Etc/GMT-1 Europe/Amsterdam Europe/Andorra Europe/Belgrade Europe/Berlin Europe/Bratislava "
     "Europe/Brussels Europe/Budapest Europe/Busingen Europe/Copenhagen Europe/Gibraltar "
     "Europe/Ljubljana Europe/Luxembourg Europe/Madrid Europe/Malta Europe/Monaco Europe/Oslo "
     "Europe/Paris Europe/Podgorica Europe/Prague Europe/Rome Europe/San_Marino Europe/Sarajevo "
     "Europe/Skopje Europe/Stockholm Europe/Tirane Europe/Vaduz Europe/Vatican Europe/Vienna "
     "Europe/Warsaw Europe/Zagreb Europe/Zurich MET Poland"},
    {120,
     "ART Africa/Blantyre Africa/Bujumbura Africa/Cairo Africa/Gaborone Africa/Harare "
     "Africa/Johannesburg Africa/Kigali Africa/Lubumbashi Africa/Lusaka Africa/Maputo Africa/Maseru "
     "Africa/Mbabane Africa/Tripoli Asia/Amman Asia/Beirut Asia/Damascus Asia/Gaza Asia/Hebron "
     "Asia/Istanbul Asia/Jerusalem Asia/Nicosia Asia/Tel_Aviv CAT EET Egypt Etc/GMT-2 Europe/Athens "
     "Europe/Bucharest Europe/Chisinau Europe/Helsinki Europe/Istanbul Europe/Kaliningrad Europe/Kiev "
     "Europe/Mariehamn Europe/Nicosia Europe/Riga Europe/Sofia Europe/Tallinn Europe/Tiraspol "
     "Europe/Uzhgorod Europe/Vilnius Europe/Zaporozhye Israel Libya Turkey"},
    {180,
     "Africa/Addis_Ababa Africa/Asmara Africa/Asmera Africa/Dar_es_Salaam Africa/Djibouti Africa/Juba "
     "Africa/Kampala Africa/Khartoum Africa/Mogadishu Africa/Nairobi Antarctica/Syowa Asia/Aden "
     "Asia/Baghdad Asia/Bahrain Asia/Kuwait Asia/Qatar Asia/Riyadh EAT Etc/GMT-3 Europe/Minsk "
     "Europe/Moscow Europe/Simferopol Europe/Volgograd Indian/Antananarivo Indian/Comoro "
     "Indian/Mayotte W-SU"},
    {187,
     "Asia/Riyadh87 Asia/Riyadh88 Asia/Riyadh89 Mideast/Riyadh87 Mideast/Riyadh88 Mideast/Riyadh89"},
    {210,
     "Asia/Tehran Iran"},
    {240,
     "Asia/Baku Asia/Dubai Asia/Muscat Asia/Tbilisi Asia/Yerevan Etc/GMT-4 Europe/Samara Indian/Mahe "
     "Indian/Mauritius Indian/Reunion NET"},
    {270,
     "Asia/Kabul"},
    {300,
     "Antarctica/Mawson Asia/Aqtau Asia/Aqtobe Asia/Ashgabat Asia/Ashkhabad Asia/Dushanbe Asia/Karachi "
     "Asia/Oral Asia/Samarkand Asia/Tashkent Asia/Yekaterinburg Etc/GMT-5 Indian/Kerguelen "
     "Indian/Maldives PLT"},
    {330,
     "Asia/Calcutta Asia/Colombo Asia/Kolkata IST"},
    {345,
     "Asia/Kathmandu Asia/Katmandu"},
    {360,
     "Asia/Almaty Asia/Bishkek Asia/Dacca Asia/Dhaka Asia/Kashgar Asia/Novosibirsk Asia/Omsk "
     "Asia/Qyzylorda Asia/Thimbu Asia/Thimphu Asia/Urumqi BST Etc/GMT-6 Indian/Chagos"},
    {390,
     "Asia/Rangoon Indian/Cocos"},
    {420,
     "Antarctica/Davis Antarctica/Vostok Asia/Bangkok Asia/Ho_Chi_Minh Asia/Hovd Asia/Jakarta "
     "Asia/Krasnoyarsk Asia/Novokuznetsk Asia/Phnom_Penh Asia/Pontianak Asia/Saigon Asia/Vientiane "
     "Etc/GMT-7 Indian/Christmas VST"},
    {480,
     "Antarctica/Casey Asia/Brunei Asia/Chita Asia/Choibalsan Asia/Chongqing Asia/Chungking "
     "Asia/Harbin Asia/Hong_Kong Asia/Irkutsk Asia/Kuala_Lumpur Asia/Kuching Asia/Macao Asia/Macau "
     "Asia/Makassar Asia/Manila Asia/Shanghai Asia/Singapore Asia/Taipei Asia/Ujung_Pandang "
     "Asia/Ulaanbaatar Asia/Ulan_Bator Australia/Perth Australia/West CTT Etc/GMT-8 Hongkong PRC ROC "
     "Singapore"},
    {525,
     "Australia/Eucla"},
    {540,
     "Asia/Dili Asia/Jayapura Asia/Khandyga Asia/Pyongyang Asia/Seoul Asia/Tokyo Asia/Yakutsk "
     "Etc/GMT-9 JST Japan Pacific/Palau ROK"},
    {570,
     "ACT Australia/Adelaide Australia/Broken_Hill Australia/Darwin Australia/North Australia/South "
     "Australia/Yancowinna"},
    {600,
     "AET Antarctica/DumontDUrville Antarctica/Macquarie Asia/Magadan Asia/Sakhalin Asia/Ust-Nera "
     "Asia/Vladivostok Australia/ACT Australia/Brisbane Australia/Canberra Australia/Currie "
     "Australia/Hobart Australia/Lindeman Australia/Melbourne Australia/NSW Australia/Queensland "
     "Australia/Sydney Australia/Tasmania Australia/Victoria Etc/GMT-10 Pacific/Chuuk Pacific/Guam "
     "Pacific/Port_Moresby Pacific/Saipan Pacific/Truk Pacific/Yap"},
    {630,
     "Australia/LHI Australia/Lord_Howe"},
    {660,
     "Asia/Srednekolymsk Etc/GMT-11 Pacific/Efate Pacific/Guadalcanal Pacific/Kosrae Pacific/Noumea "
     "Pacific/Pohnpei Pacific/Ponape SST"},
    {690,
     "Pacific/Norfolk"},
    {720,
     "Antarctica/McMurdo Antarctica/South_Pole Asia/Anadyr Asia/Kamchatka Etc/GMT-12 Kwajalein NST NZ "
     "Pacific/Auckland Pacific/Fiji Pacific/Funafuti Pacific/Kwajalein Pacific/Majuro Pacific/Nauru "
     "Pacific/Tarawa Pacific/Wake Pacific/Wallis"},
    {765,
     "NZ-CHAT Pacific/Chatham"},
    {780,
     "Etc/GMT-13 MIT Pacific/Apia Pacific/Enderbury Pacific/Fakaofo Pacific/Tongatapu"},
    {840,
     "Etc/GMT-14 Pacific/Kiritimati"},
};
// clang-format on

std::unordered_map<std::string_view, std::int32_t> MakeTable() {
    // The keys are views into the literals of kZones, which last as long as the program, so the
    // names needn't be copied. If the names ever came from elsewhere, the keys would have to own
    // their text.
    std::unordered_map<std::string_view, std::int32_t> table;
    for (const auto& [minutes, ids] : kZones)
        for (std::size_t begin = 0; begin < ids.size();) {
            // The last name has no blank behind it, so find gives npos, and min turns that into
            // the length. Otherwise `end + 1` would wrap round to 0 and the loop would begin the
            // row again without end. In "Asia/Tehran Iran" the first name ends at 11, the second
            // runs from 12 to 16, and begin = 17 stops the loop.
            const std::size_t end = std::min(ids.find(' ', begin), ids.size());
            // Minutes become milliseconds: 330 gives 19,800,000. The largest offset, 840, gives
            // 50,400,000, which fits in 32 bits. A name listed twice would keep the offset of its
            // first row, as emplace doesn't overwrite.
            table.emplace(ids.substr(begin, end - begin), minutes * 60'000);
            begin = end + 1;
        }
    return table;
}

const std::unordered_map<std::string_view, std::int32_t>& Table() {
    // Built at the first call and kept from then on. The language makes sure that this happens
    // once, even if several threads come here together.
    static const auto table = MakeTable();
    return table;
}

/// "de_AT.UTF-8@euro"
Locale ParseLocale(std::string_view name) {
    // Cuts off the encoding and the variant: "de_AT.UTF-8@euro" becomes "de_AT". Without either
    // mark find_first_of gives npos, and the name stays whole.
    name = name.substr(0, name.find_first_of(".@"));
    // Comes after the cut, so that "C.UTF-8" is recognised as "C" too. These names stand for no
    // particular language, and English is taken for them, as for an empty name.
    if (name.empty() || name == "C" || name == "POSIX") return {"en", "US"};
    const std::size_t bar = name.find_first_of("_-");
    // The language is what stands before the first separator and the region is the whole rest:
    // "de_AT" gives "de" and "AT". A bare "de" needs the test for npos, since `bar + 1` would wrap
    // to 0 and make "de" the region as well.
    return {std::string(name.substr(0, bar)), std::string(bar == name.npos ? "" : name.substr(bar + 1))};
}

}  // namespace

Locale GetLocale() {
    // The order is that of POSIX, where LC_ALL overrides the single category and LANG is the
    // fallback. The first variable that isn't empty decides alone: with LC_ALL=C the result is
    // English even if LANG names German.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        // A variable that is set but empty counts as unset, and the next one is tried.
        if (const char* name = std::getenv(variable); name && *name) return ParseLocale(name);
    }
    return ParseLocale("");
}

// Asks SDL at most once in 30 seconds and hands out the stored answer in between, so it can be
// called often, for example in each frame. The first number of the result is 3 while the machine
// runs on battery and 2 while it is plugged in; {0, 0} stands for no usable answer.
Battery GetBattery() {
    constexpr std::int64_t kFreshMs = 30'000;
    // Lies one full period before zero, so that the first call asks even when the clock still
    // shows 0. Starting from 0, the calls of the first 30 seconds would return the empty default.
    static std::int64_t asked = -kFreshMs;
    static Battery battery;
    // Returns before the stored answer is touched, so a run with the virtual clock neither uses
    // nor changes it.
    if (clock::IsVirtual()) return {0, 0};
    const std::int64_t now = clock::MonotonicMs();
    // After a question at 5 ms, a call at 20,005 gets the stored answer and one at 30,005 asks
    // again.
    if (now - asked < kFreshMs) return battery;
    // Noted before the answer is known, so a failed question also holds for the whole period and
    // isn't repeated at once.
    asked = now;
    int percent = 0;
    const SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    // SDL reports a percentage of -1 when it can't tell the charge. That counts as no battery,
    // even if the power state itself is known, so a negative percentage doesn't reach the caller.
    const bool found = state != SDL_POWERSTATE_UNKNOWN && state != SDL_POWERSTATE_NO_BATTERY && percent >= 0;
    // Charging and fully charged both give 2, since they differ from running on battery in the
    // same way.
    return battery = found ? Battery{state == SDL_POWERSTATE_ON_BATTERY ? 3 : 2, percent} : Battery{0, 0};
}

// The offset in milliseconds, without summer time: "Europe/Berlin" gives 3,600,000 all year round.
// The name must match exactly, including upper and lower case. An unknown name gives 0, the same
// as "UTC", so a caller who has to tell the two apart asks IsKnownZone first.
std::int32_t UtcOffset(std::string_view zone) {
    const auto found = Table().find(zone);
    return found == Table().end() ? 0 : found->second;
}

bool IsKnownZone(std::string_view zone) {
    return Table().contains(zone);
}

// Counts the different names, aliases included, and not the rows of kZones: "Asia/Tehran" and
// "Iran" share a row and count as two.
std::size_t ZoneCount() {
    return Table().size();
}

}  // namespace host::device
