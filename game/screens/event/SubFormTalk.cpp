/*
 * Shows what a character says in a typed message box, with name and figure. The constructor
 * settles who speaks, from the request first and the talk table second, and cuts the text into
 * pages; the layout shows the current page from message_. Update plays the jingle and closes a
 * talk without pages, while OnClick finishes the typing, turns the page or closes.
 */
#include "game/screens/event/SubFormTalk.h"

#include "base/port/strings/StringUtil.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"

namespace game::layout::talk {

using S = SubFormTalk;
constexpr short kMessage = 6;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 160}, Win::WINDOW_TALK).OwnSize(),
    TextBox(5, {3, LT, 64, 122, 132, 20}, u"<0>", {12, kWhite, LM}).Args(Var<&S::charaName_>).Outline({98, 124, 161}),
    TextBox(kMessage, {3, LT, 20, 30, 200, 87}, u"<0>", {12, kBlack, LT}).Args(Var<&S::message_>).Space(5).Typed(1200),
    Hook(7, {3, LB, 11, -18, 36, 45}, Call<&S::OnDrawCharacter>).Clip(),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormTalk", .elements = kElements, .right = SoftLabel::NONE, .rootKey = Key::_0});

}  // namespace game::layout::talk

namespace game {
namespace {

constexpr std::array kTalkJingles{SoundDefine::TalkJingle0, SoundDefine::TalkJingle1};

/// Empty for one who isn't in the tables.
Text SpeakerName(int type, int id) {
    // std::invoke takes a data member or a member function alike, so the alliances' GetName fits
    // the same lookup as the plain name fields.
    const auto nameOf = [id](const auto& table, auto name) {
        const auto* record = table.Find(id);
        return record ? Text(std::invoke(name, *record)) : Text(u"");
    };
    switch (type) {
        case TalkData::TYPE_CLERK:
            return nameOf(Data::clerkData, &ClerkData::nickName_);
        case TalkData::TYPE_CUSTOMER:
            return nameOf(Data::customerData, &CustomerData::nickName_);
        case TalkData::TYPE_RIVAL:
            return nameOf(Data::rivalClerkData, &RivalClerkData::name_);
        case TalkData::TYPE_ALLIANCE:
            return nameOf(Data::allianceData, &AllianceData::GetName);
        case TalkData::TYPE_EVENTCUSTOMER:
            return nameOf(Data::eventCustomerData, &EventCustomerData::name_);
        default:
            return u"";
    }
}

}  // namespace

SubFormTalk::SubFormTalk() : SubFormEx(layout::talk::kLayout) {}

SubFormTalkSub::SubFormTalkSub(const screens::Talk& talk)
    : charaType_(talk.charaType), charaId_(talk.charaId), mapId_(talk.mapId), jingleId_(talk.jingleId) {
    std::vector<Text> texts = talk.texts;
    Text word;
    if (const TalkData* record = Data::talkData.Find(talk.talkId)) {
        // The request wins, and -1 asks for the record's value. Both must be settled before
        // SpeakerName is called below.
        if (charaType_ == -1) charaType_ = record->charaType_;
        if (charaId_ == -1) charaId_ = record->charaIndex_;
        // The record holds an index into kTalkJingles, while the request holds the sound itself,
        // so the index is checked and translated here.
        if (jingleId_ < 0 && Lib::CheckLength(kTalkJingles, record->jingle_))
            jingleId_ = kTalkJingles[record->jingle_];
        if (const ChipModel* model = Data::chipModel.Find(record->chipId_)) word = LT(model->name_);
        if (texts.empty()) texts = {record->text};
    }
    charaName_ = SpeakerName(charaType_, charaId_);
    textAry_ = BuildPages(texts, talk.args, word);
    if (!textAry_.empty()) message_ = textAry_.front();
}

// Joins the translated lines with tabs, turns the page marks into tabs too and splits there, so
// {"A<br><np>B", "C"} becomes the pages A, B and C.
std::vector<Text> SubFormTalkSub::BuildPages(const std::vector<Text>& texts, const Text& args,
                                             const Text& word) {
    std::vector<Text> lines;
    for (const Text& line : texts)
        lines.push_back(line ? LT(line) : u"");
    Text text = StringUtil::Join(u"\t", lines);
    // The longest marks go first. Were "<np>" replaced before "<br><np>", the "<br>" would stay
    // behind at the end of the page.
    for (const char16_t* pageBreak : {u"<br><np><br>", u"<np><br>", u"<br><np>", u"<np>"})
        text = text.Replace(pageBreak, u"\t");
    text = Replace(Replace(text, args), u"<name>", LT(S::strName()));
    return StringUtil::Split(Replace(text, u"<r>", word), u"\t");
}

bool SubFormTalkSub::Update() {
    if (textAry_.empty()) return Final(), true;
    // The exchange leaves -1 behind, so that later updates don't play the jingle again.
    if (jingleId_ >= 0) AppData::GetInstance().PlayJingle(std::exchange(jingleId_, -1));
    return SubFormTalk::Update();
}

bool SubFormTalkSub::OnClick(Key::ID keyId) {
    // While the window opens, nothing has been read yet.
    if ((keyId != Key::_0 && keyId != Key::SELECT) || !isNotEffectStartOrEnd_) return false;
    if (MyTextLayout& typed = GetText(layout::talk::kMessage); !typed.IsEnd()) {
        typed.Flush();
    } else if (page_ + 1 < std::ssize(textAry_)) {
        AppData::PlaySe(SoundDefine::ChangePage);
        message_ = textAry_[++page_];
    } else {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Final();
    }
    return false;
}

void SubFormTalkSub::OnDrawCharacter(const OnDrawData& data) {
    if (charaName_.IsEmpty()) return;
    // A uniform is looked up for clerks alone; a map of -1 stands for the current one.
    const int uniform =
        charaType_ == TalkData::TYPE_CLERK ? AppDraw::UniformOf(mapId_ == -1 ? S::CurrentMapId : mapId_) : -1;
    // Half the hook's width of 36 and its full height of 45 put the figure at the bottom centre.
    AppDraw::DrawCharacter(data.g_, charaType_, data.x_ + 18, data.y_ + 45, charaId_, R::Body::STAND_D_U,
                           BodySet::GetFrame(R::Body::STAND_D_U, frame_, true), uniform);
}

}  // namespace game
