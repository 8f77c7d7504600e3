/*
 * Fills the banner's place with pictures from an archive until an advert has loaded. Draw drives
 * it: it starts the advert once the waiting time is over, swaps the picture through Load when its
 * time is up, and registers the touch area whose value OnTouchEvent reads. That value is current_,
 * the picture's index in FILENAMES. Hiding the banner unloads it, and the next round begins with
 * the friend banner.
 */
#include "framework/world/surfaces/TfGameBanner.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/AdMobPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/TouchEvent.h"
#include "base/io/JarInflater.h"
#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/port/Log.h"
#include "base/port/strings/JString.h"
#include "framework/core/TfFormBase.h"

#include <vector>

namespace tarvex::framework {
namespace {

// Indexes into FILENAMES, which also travel as values of the touch area, so the order of the names
// matters.
constexpr int kFriend = 0, kAdFree = 1;
constexpr char16_t kFriendText[] = u"friend_banner.txt";
constexpr Text FILENAMES[] = {u"friend_banner_00.png", u"ad_off_banner_00.png", u"lumbra_banner_00.png",
                              u"lumbra_banner_01.png", u"lumbra_banner_02.png", u"lumbra_banner_03.png",
                              u"lumbra_banner_04.png"};
constexpr int kShowMs = 20000, kAdvertMs = 10000;  // of each, and before the advert is asked for

/// Nothing has been paid for or played yet.
bool IsBeforeTheGame() {
    const FormManagerBase& forms = Checked(FormManagerBase::GetInstance());
    // A matching form counts even when others lie on top of it.
    for (int i = 0; i < forms.GetFormsNum(); i++) {
        const Ref<TfFormBase> form = As<TfFormBase>(forms.GetForm(i));
        if (form && (form->FormStyle == FormStyles::Boot || form->FormStyle == FormStyles::Title))
            return true;
    }
    return false;
}

}  // namespace

// showBeginTime_ is declared before random_, so it holds the time already when it serves as the
// seed.
TfGameBanner::TfGameBanner() : showBeginTime_(port::JSystem::CurrentTimeMillis()), random_(showBeginTime_) {
    instance_ = this;
}

TfGameBanner::~TfGameBanner() {
    if (instance_ == this) instance_ = nullptr;
}

bool TfGameBanner::Visible() const {
    const Ref<PlatformObject>& advert = Canvas::GetInstance().GetAdMobView();
    return GetY() < Checked(IApplication::GetCurrentApp()).GetHeight() &&
           !(advert && AdMobPlugin::IsLoad(advert));
}

void TfGameBanner::Unload() {
    image_ = nullptr;
    current_ = -1;
}

void TfGameBanner::Load() {
    try {
        const JarInflater archive(Storage::Read(Storage::MEDIA_RESOURCE, u"banner.dat"));
        friendBanner_ = JString::New(archive.GetData(kFriendText).value_or(Bytes()));
        std::vector<int> candidates;
        for (int i = 0; i < static_cast<int>(std::size(FILENAMES)); i++) {
            // With nothing on show (-1) just the friend banner qualifies; later, whatever is not
            // on show. With 0 on show and no title form, 1 to 6 are left.
            if (i == current_ || (i != kFriend && current_ == -1)) continue;
            if (i == kAdFree && IsBeforeTheGame()) continue;
            if (archive.GetSize(FILENAMES[i]) != -1) candidates.push_back(i);
        }
        // Comes after the loop, which still needs current_ to rule out the old picture.
        Unload();
        if (candidates.empty()) return;
        const int chosen =
            candidates[static_cast<std::size_t>(random_.NextInt(static_cast<int>(candidates.size())))];
        image_ = Image::Load(archive.GetData(FILENAMES[chosen]).value());
        current_ = chosen;
        currentBeginTime_ = port::JSystem::CurrentTimeMillis();
    } catch (const std::exception&) {
        // A failed read leaves the place without a picture, and the next Draw tries again while no
        // advert has started.
        Unload();
    }
}

void TfGameBanner::Draw(Graphics& g) {
    if (!Visible() || Config::ENGINE_EDITOR) return Unload();
    const std::int64_t now = port::JSystem::CurrentTimeMillis();
    const Ref<PlatformObject>& advert = Canvas::GetInstance().GetAdMobView();
    bool started = advert && AdMobPlugin::IsStart(advert);
    // Counted from when the banner was made, not from when it came into sight. A started advert
    // stops the change of pictures, even while it is still loading.
    if (advert && !started && now - showBeginTime_ >= kAdvertMs) {
        AdMobPlugin::Start(advert);
        started = AdMobPlugin::IsStart(advert);
    }
    if (!started && (!image_ || now - currentBeginTime_ > kShowMs)) Load();

    const auto x = static_cast<float>(GetX()), y = static_cast<float>(GetY());
    const auto width = static_cast<float>(GetWidth()), height = static_cast<float>(GetHeight());
    g.FillRect(x, y, width, height, Graphics::BLACK);
    if (!image_) return;
    // The height is filled and the shape kept: a picture of 320 by 50 in a banner 100 high is 640
    // wide, which leaves 40 black at either side of 720.
    const float shown =
        height / static_cast<float>(image_->GetHeight()) * static_cast<float>(image_->GetWidth());
    const float left = (width - shown) / 2;
    if (!CheckFirstTouch(0)) g.SetRenderMode(Graphics::OP_ADD, 240, 15);
    g.DrawScaledImage(image_, left, y, shown, height, 0, 0, image_->GetWidth(), image_->GetHeight());
    g.SetRenderMode();
    // Covers the picture, not the black beside it.
    AddTouchComponent(0, ToInt(left - x), 0, ToInt(shown), GetHeight(), current_);
}

void TfGameBanner::OnTouchEvent(TouchEvent& e) {
    if (e.type != TouchEvent::TYPE_CLICK || e.component->value == kAdFree) return;
    if (e.component->value == kFriend) {
        Log::Info(Concat(friendBanner_, u"\n", Config::URL_SITE, u"?gm=", Config::PID, u"&dl=store\n\n"));
    } else {
        Canvas::OpenBrowser(Config::URL_SITE);
    }
}

}  // namespace tarvex::framework
