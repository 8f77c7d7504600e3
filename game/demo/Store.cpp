/*
 * Keeps a demo shop's clock, its customers and its daylight. Each control step advances the minute
 * first, relights the map when a new quarter hour begins, and then may let one more customer in
 * from the street. The map must be loaded before the clock runs, since lighting and arrivals both
 * go through it. A save holds the minute and the camera's center ahead of the base world's data,
 * and reading keeps the same order.
 */
#include "game/demo/Store.h"

#include "base/io/StreamUtil.h"
#include "framework/widgets/TfUtil.h"
#include "game/demo/Demo.h"
#include "game/demo/Person.h"

#include <array>

namespace game::demo {
namespace {

constexpr int kDay = 24 * 60, kLightStep = 15, kComeEvery = 40;
constexpr Color kGrass{110, 178, 92};

struct Daylight {
    int hour;
    Color color;
};
// The hours must rise and end at 24, because the search in DaylightAt stops only at an entry that
// isn't before the given minute.
constexpr Daylight kDaylight[] = {{0, {92, 100, 158}},   {4, {92, 100, 158}},   {6, {236, 206, 196}},
                                  {8, {255, 255, 250}},  {16, {255, 255, 250}}, {18, {255, 204, 158}},
                                  {20, {120, 118, 172}}, {22, {92, 100, 158}},  {24, {92, 100, 158}}};

// Blends linearly between the two entries around the minute. At 17:00, minute 1020, these are 16
// and 18, so 60 of 120 minutes have passed and green is 255 + (204 - 255) * 60 / 120 = 230.
Color DaylightAt(int minutes) {
    const Daylight* next = kDaylight + 1;
    while (next->hour * 60 < minutes)
        next++;
    const Daylight& last = next[-1];
    const int length = (next->hour - last.hour) * 60, passed = minutes - last.hour * 60;
    const auto mix = [&](int from, int to) { return from + (to - from) * passed / length; };
    return {mix(last.color.R(), next->color.R()), mix(last.color.G(), next->color.G()),
            mix(last.color.B(), next->color.B())};
}

}  // namespace

void Store::Open() {
    const auto map = Make<StoreMap>();
    Add(map);
    map->Load(ChipModel::FOLDER, u"store");
    for (TfBuilding* till : map->GetModelMapChips(ChipModel::REGISTER)) {
        const auto clerk = Add(Make<Person>(map.Get()));
        clerk->Position = PointF(map->GetCellCenter(till->xi_, till->yi_ - 1));
        clerk->dir_ = Dir::DOWN;
    }
    const Point center = map->GetCellCenter(AppData::CENTER);
    SetCursor(center.X, center.Y);
}

int Store::Customers() const {
    const auto people = GetObjects<Person>();
    return static_cast<int>(
        std::ranges::count_if(people, [](const Ref<Person>& person) { return !person->IsClerk(); }));
}

void Store::AddCustomer() {
    constexpr int kLooks = 40;
    StoreMap& map = Map();
    const auto person = Add(Make<Person>(&map, 1 + TfUtil::Random(kLooks)));
    // A factor of 0 gives the first column and 1 the last, so people come in at an end of the
    // street.
    person->Position = PointF(map.GetCellCenter(TfUtil::Random(2) * (map.Width() - 1), AppData::STREET));
}

void Store::OnPreControl() {
    PassTime();
    if (Time % kComeEvery == 0 && Customers() < MostCustomers) AddCustomer();
}

void Store::PassTime() {
    Time = (Time + 1) % kDay;
    const int light = Time / kLightStep;
    // Minutes 540 to 554 all give 36, so the costly relighting runs once for them. The initial -1
    // matches no time, which makes the first step light the map.
    if (std::exchange(lit_, light) == light) return;
    const Color daylight = DaylightAt(Time);
    Map().Light(daylight);
    // Beyond the map
    BackColor = Color(kGrass.R() * daylight.R() / 255, kGrass.G() * daylight.G() / 255,
                      kGrass.B() * daylight.B() / 255);
}

void Store::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, Time);
    StreamUtil::WritePointF(stream, Camera.Center());
    WorldComponent::Serialize(stream);
}

void Store::Deserialize(InputStream& stream) {
    Time = StreamUtil::ReadInt(stream) % kDay;
    const PointF center = StreamUtil::ReadPointF(stream);
    WorldComponent::Deserialize(stream);
    Camera.SetCenter(center);  // the window may have another shape now
}

}  // namespace game::demo
