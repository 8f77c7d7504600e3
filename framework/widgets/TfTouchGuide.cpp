/*
 * Keeps a queue of touch hints, moves the show_ flag to the one on display and answers questions
 * about both. Adding and removing lead to UpdateVisibility, which first drops the guides that
 * IsAlive rejects and then chooses. The queries are put together from small predicates that Find
 * runs over the queue. The flags of a guide live apart from it in a static list filled by Regist,
 * and they aren't saved with the queue.
 */
#include "framework/widgets/TfTouchGuide.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/io/StreamUtil.h"
#include "framework/core/EngineTypes.h"
#include "framework/core/R.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

// The list is made on first use, so Regist also works from the initializers of globals, whatever
// their order.
std::vector<TfTouchGuide::Data>& Registered() {
    static std::vector<TfTouchGuide::Data> data;
    return data;
}

bool HasFlag(const TfTouchGuide::Item& item, int flag) {
    const auto data = TfTouchGuide::GetData(item.id_);
    // The flag is a mask: one common bit is enough, and a guide that isn't registered has none.
    return data && (data->Flag & flag) != 0;
}

// What a guide's arguments are asked for
auto Any() {
    return [](const TfTouchGuide::Args&) { return true; };
}
auto Has(int arg) {
    return [arg](const TfTouchGuide::Args& args) { return std::ranges::find(args, arg) != args.end(); };
}
// Keeps a reference, so the predicate mustn't outlive the arguments it is made from.
auto Are(const TfTouchGuide::Args& wanted) {
    return [&wanted](const TfTouchGuide::Args& args) { return args == wanted; };
}

template <class Match>
auto Named(int id, Match match) {
    // Refusing -1 matters because it is the default id of an item and also what GetShowId returns
    // for none.
    return [id, match](const TfTouchGuide::Item& item) {
        return id != -1 && item.id_ == id && match(item.args_);
    };
}
auto OneOf(std::span<const int> ids) {
    return [ids](const TfTouchGuide::Item& item) { return std::ranges::find(ids, item.id_) != ids.end(); };
}
template <class Test>
auto Shown(Test test) {
    return [test](const TfTouchGuide::Item& item) { return item.show_ && test(item); };
}
auto AnyShown() {
    return [](const TfTouchGuide::Item& item) { return item.show_; };
}

}  // namespace

// The class is settled at the first call, so a derived one has to be in EngineTypes before that.
TfTouchGuide& TfTouchGuide::GetInstance() {
    static const Ref<TfTouchGuide> instance = EngineTypes::TouchGuide.Create();
    return *instance;
}

std::optional<TfTouchGuide::Data> TfTouchGuide::GetData(int id) {
    const auto found = std::ranges::find(Registered(), id, &Data::Id);
    if (found == Registered().end()) return {};
    return *found;
}

// Doesn't look for an earlier entry: GetData returns the first one with the id, so registering it
// again changes nothing. As the id is returned, the call can initialize a constant.
int TfTouchGuide::Regist(int id, int flag) {
    Registered().push_back({id, flag});
    return id;
}

// The result points into items_ and is good only until the list changes.
template <class Test>
const TfTouchGuide::Item* TfTouchGuide::Find(Test test) const {
    const auto found = std::ranges::find_if(items_, test);
    return found == items_.end() ? nullptr : &*found;
}

template <class Test>
void TfTouchGuide::RemoveIf(Test test) {
    std::erase_if(items_, test);
    UpdateVisibility();
}

void TfTouchGuide::Add(int id, Args args, bool prioritize) {
    const auto same = [&](const Item& item) { return item.id_ == id && item.args_ == args; };
    // A repeated guide is ignored as a whole, so adding it again with prioritize set doesn't make
    // the waiting one urgent.
    if (Find(same)) return;
    items_.push_back({id, false, makeCount_++, std::move(args), prioritize});
    UpdateVisibility();
}

void TfTouchGuide::Remove(int id) {
    RemoveIf([id](const Item& item) { return item.id_ == id; });
}
void TfTouchGuide::Remove(int id, int arg) {
    RemoveIf([id, has = Has(arg)](const Item& item) { return item.id_ == id && has(item.args_); });
}
void TfTouchGuide::Remove(int id, const Args& args) {
    // Erasing moves the items that stay, which could alter a referenced list in the middle of the
    // comparison.
    const Args wanted = args;  // perhaps those of an item
    RemoveIf([&](const Item& item) { return item.id_ == id && item.args_ == wanted; });
}

void TfTouchGuide::UpdateVisibility() {
    // The shown guide may be among the dropped ones; then shown stays null below and the best of
    // the rest takes its place.
    std::erase_if(items_, [this](const Item& item) { return !IsAlive(item.id_, item.args_); });
    if (items_.empty()) return;
    // Urgent guides come first, then newer ones. Of two ordinary guides with counts 3 and 5 and an
    // urgent one with 2, the urgent one wins; without it, 5 does.
    const auto isBetter = [](const Item& a, const Item& b) {
        return a.prioritize_ != b.prioritize_ ? a.prioritize_ : a.count_ > b.count_;
    };
    Item *best = &items_.front(), *shown = nullptr;
    for (Item& item : items_) {
        if (isBetter(item, *best)) best = &item;
        if (item.show_) shown = &item;
    }
    // The display changes hands only when an ordinary guide is shown and an urgent one waits. A
    // newer ordinary guide waits until the shown one goes, and an urgent one isn't pushed aside by
    // another urgent one.
    if (shown && (shown->prioritize_ || !best->prioritize_)) return;
    if (shown) shown->show_ = false;
    best->show_ = true;
}

bool TfTouchGuide::IsExist(int id) const {
    return Find(Named(id, Any()));
}
bool TfTouchGuide::IsExist(int id, int arg) const {
    return Find(Named(id, Has(arg)));
}
bool TfTouchGuide::IsExist(int id, const Args& args) const {
    return Find(Named(id, Are(args)));
}
bool TfTouchGuide::IsExist(std::span<const int> ids) const {
    return Find(OneOf(ids));
}
bool TfTouchGuide::IsShow(int id) const {
    return Find(Shown(Named(id, Any())));
}
bool TfTouchGuide::IsShow(int id, int arg) const {
    return Find(Shown(Named(id, Has(arg))));
}
bool TfTouchGuide::IsShow(int id, const Args& args) const {
    return Find(Shown(Named(id, Are(args))));
}
bool TfTouchGuide::IsShow(std::span<const int> ids) const {
    return Find(Shown(OneOf(ids)));
}

bool TfTouchGuide::IsShowFlag(int flag) const {
    const Item* item = Find([](const Item& shown) { return shown.show_ && GetData(shown.id_).has_value(); });
    return item && HasFlag(*item, flag);
}
bool TfTouchGuide::IsShowFlag(int flag, int arg) const {
    return Find(
        Shown([flag, has = Has(arg)](const Item& item) { return HasFlag(item, flag) && has(item.args_); }));
}
bool TfTouchGuide::IsShowFlag(int flag, const Args& args) const {
    return Find(Shown([&](const Item& item) { return HasFlag(item, flag) && item.args_ == args; }));
}

int TfTouchGuide::GetShowId() const {
    const Item* item = Find(AnyShown());
    return item ? item->id_ : -1;
}

std::optional<TfTouchGuide::Args> TfTouchGuide::GetShowArgs() const {
    const Item* item = Find(AnyShown());
    return item ? std::optional(item->args_) : std::nullopt;
}

// When several guides share the id with different arguments, the oldest answers, as new ones are
// appended.
std::optional<TfTouchGuide::Args> TfTouchGuide::GetArgs(int id) const {
    const Item* item = Find([id](const Item& candidate) { return candidate.id_ == id; });
    return item ? std::optional(item->args_) : std::nullopt;
}

// Hidden guides are included, and an id appears once for each set of arguments it is queued with.
std::vector<int> TfTouchGuide::GetList() const {
    std::vector<int> ids;
    std::ranges::transform(items_, std::back_inserter(ids), &Item::id_);
    return ids;
}

void TfTouchGuide::DrawTouchGuide(Graphics& g, float x, float y) {
    using namespace R::Framework;
    const Ref<Seb>& hand = Component::Get(Component::TOUCH_GUIDE);
    showFrames_ = IApplication::TotalFrames();
    // A missing sheet has no frames, and the remainder would divide by zero. The frame follows the
    // application's counter, so the animation doesn't start afresh when another guide is shown.
    if (const int frames = hand->GetMaxFrame(); frames > 0) hand->Draw(g, x, y, showFrames_ % frames);
}

// The order of the fields is the stored format, so Deserialize has to read them in just this
// order.
void TfTouchGuide::Item::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, id_);
    StreamUtil::WriteBoolean(stream, show_);
    StreamUtil::WriteInt(stream, count_);
    StreamUtil::WriteArray(stream, args_);
    StreamUtil::WriteBoolean(stream, prioritize_);
}

void TfTouchGuide::Item::Deserialize(InputStream& stream) {
    id_ = StreamUtil::ReadInt(stream);
    show_ = StreamUtil::ReadBoolean(stream);
    count_ = StreamUtil::ReadInt(stream);
    args_ = StreamUtil::ReadArray<int>(stream);
    prioritize_ = StreamUtil::ReadBoolean(stream);
}

void TfTouchGuide::Serialize(OutputStream& stream) const {
    // Saved so that guides added after loading still get greater counts than the restored ones.
    StreamUtil::WriteInt(stream, makeCount_);
    StreamUtil::WriteInt(stream, showFrames_);
    StreamUtil::WriteInt(stream, static_cast<int>(items_.size()));
    for (const Item& item : items_)
        item.Serialize(stream);
}

void TfTouchGuide::Deserialize(InputStream& stream) {
    makeCount_ = StreamUtil::ReadInt(stream);
    showFrames_ = StreamUtil::ReadInt(stream);
    const int count = StreamUtil::ReadInt(stream);
    // The present queue is replaced, not extended. The show_ flags come from the stream, and
    // IsAlive isn't asked before the next UpdateVisibility.
    items_.clear();
    for (int i = 0; i < count; i++)
        items_.emplace_back().Deserialize(stream);
}

}  // namespace tarvex::framework
