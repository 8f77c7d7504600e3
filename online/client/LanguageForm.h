#pragma once

#include "online/client/HttpForm.h"

namespace tarvex::framework {

/// Opens the panel of languages and does what the player chooses there: another language, a pack from an
/// address, a template for translators, or their web page.
class LanguageForm : public TfFormBase {
  public:
    static constexpr int FORMID_LANGUAGE = 908;
    static constexpr int kButtonValue = 20160614;
    enum Mode { MayCreate, AfterFailedDownload, Normal };
    using Callback = std::function<void()>;

    explicit LanguageForm(Mode mode = MayCreate)
        : TfFormBase(FormStyles::Dialog, FORMID_LANGUAGE), mode_(mode) {}

    Text ClassName() const override { return u"LanguageForm"; }
    bool Init() override;
    bool Update() override;

    // Unless the language is fixed. The callback runs after it has changed.
    static void DrawButton(Graphics& g, const Callback& callback, int anchor);
    static void DrawButton(Graphics& g, float x, float y, const Callback& callback);
    /// False when the touch is the button's; `open` is called when the finger is lifted.
    static bool OnButtonTouch(const TouchEvent& e, const Callback& open);

  protected:
    virtual Ref<HttpForm> MakeHttpForm() const { return Make<HttpForm>(nullptr, nullptr); }
    virtual Ref<LanguageForm> MakeAnother(Mode mode) const { return Make<LanguageForm>(mode); }

  private:
    struct Choice {
        Text name, file;
    };

    void OpenPanel();
    void Choose(int code, const Text& parameter);
    void UploadTemplate(bool japanese);
    void DownloadPack();
    static void SwitchTo(const Text& file, const std::optional<Bytes>& data);

    static inline Callback callback_;
    static inline Text langDownloadUrl_;
    std::vector<Choice> languages_;
    Mode mode_;
    bool start_ = false;
};

}  // namespace tarvex::framework
