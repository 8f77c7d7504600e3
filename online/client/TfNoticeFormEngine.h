#pragma once

#include "framework/core/FormEngine.h"

#include <vector>

namespace tarvex::framework {

/// The report of an item that has arrived. In the mode Gift it hands over all the service's gifts, one after
/// the other, and saves.
class TfNoticeFormEngine : public FormEngine {
  public:
    enum class Modes { Push = 1, Compensation, Gift };
    Modes Mode = Modes::Compensation;

    /// Gifts come from outside: one that is a script runs only when it begins with one of these codes.
    static inline std::vector<int> AllowedScriptCodes;
    /// "@codes|unused|arguments", numbers between commas.
    static bool IsScript(const Text& gift) { return gift.StartsWith(u"@"); }
    /// "medal_5" is five; 0 when that is no number.
    static int GetCount(const Text& item);

    void SetItem(Text item, int num);
    const Text& Item() const noexcept { return item_; }

    void PostInit() override;
    bool PreUpdate() override;
    bool PreDraw(Graphics& g) override;

  protected:
    virtual void DrawChara(Graphics& g, float x, float y, int frame);
    virtual void DrawIcon(Graphics& /*g*/, float /*x*/, float /*y*/, const Text& /*item*/) {}
    virtual void PlaySe() {}
    virtual Text GetItemName(const Text& item, int num) const;
    virtual Text GetText(const Text& item, int num) const;

  private:
    /// False when there is none.
    bool TakeGift();

    Modes noticeMode_ = Modes::Compensation;
    Text item_;
    int num_ = 0;
    bool next_ = false;        // the item is done
    bool continuous_ = false;  // the one before it was an item too
};

}  // namespace tarvex::framework
