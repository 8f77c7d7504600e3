#pragma once

#include "base/input/SurfaceBase.h"
#include "base/port/Core.h"
#include "base/port/JRandom.h"
#include "base/resources/Image.h"

#include <cstdint>

namespace tarvex::framework {

/// The makers' own banners, a new one every 20 seconds, in the place of an advert that hasn't loaded.
class TfGameBanner : public SurfaceBase {
  public:
    TfGameBanner();
    ~TfGameBanner() override;

    /// Null before it is made.
    static TfGameBanner* GetInstance() noexcept { return instance_; }

    Text ClassName() const override { return u"TfGameBanner"; }
    bool IsGameSurface() const override { return false; }
    void RotateClear() override {}

    /// It lies on the screen, and no advert covers it.
    bool Visible() const;
    void Load();
    void Unload();
    void Draw(Graphics& g) override;
    void OnTouchEvent(TouchEvent& e) override;

  private:
    static inline TfGameBanner* instance_ = nullptr;

    Ref<Image> image_;
    int current_ = -1;  // the banner on show
    std::int64_t currentBeginTime_ = 0;
    std::int64_t showBeginTime_;  // when it was made
    JRandom random_;
    Text friendBanner_;  // for the friends of whoever touches the first banner
};

}  // namespace tarvex::framework
