#pragma once

#include "base/app/dialogs/LibraryFormBase.h"
#include "base/port/Core.h"

#include <array>
#include <vector>

namespace tarvex {

/// The list of languages.
class LanguageSelectForm : public LibraryFormBase {
  public:
    explicit LanguageSelectForm(std::vector<Text> languages = {}, int index = 0,
                                Text customPackLocation = nullptr);

    /// The index of the choice as text, or null; the second is always null.
    const std::array<Text, 2>& GetResults() const noexcept { return results_; }

    Text ClassName() const override { return u"LanguageSelectForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

  protected:
    bool OnTouchEvent(TouchEvent& e) override;

  private:
    static constexpr int FRAME_MAX = 24;

    /// Writes a pack for translators to fill in, on the developer's machine.
    void CreateLangPack() const;
    void DrawEntry(Graphics& g, int i, int x, int y, int width, int height);
    static void DrawLanguageTitle(Graphics& g, const Text& title, int x, int y, int width, int height,
                                  bool selected);

    int frame_ = 0;
    std::vector<Text> langs_;
    int index_;  // the language in use
    Text location_;
    bool draw2rows_;
    std::array<Text, 2> results_;
};

}  // namespace tarvex
