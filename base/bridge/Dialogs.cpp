/*
 * Shows dialogs, toasts, text input and the language choice, either through Android's plug-in or
 * through the game's own forms and the host. Most functions choose the way by a Config switch and
 * by whether AndroidPlugin has an instance, and do their work on the UI thread. Input and language
 * panels also come in a form that doesn't wait: start, ask whether it is finished, then fetch the
 * result. These three steps share their state through the application, the plug-in or
 * languageDialog, so they have to choose the same way.
 */
#include "host/Dialogs.h"
#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/dialogs/LanguageSelectForm.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/text/Language.h"

#include <string>

namespace tarvex {
namespace {

// Holds the form from StartLanguagePanel until GetLanguagePanelResult takes it, so the results can
// still be read after the form has closed.
Ref<LanguageSelectForm> languageDialog;

IApplication& App() {
    return port::Checked(IApplication::GetCurrentApp());
}

void Deactivate() {
    if (IApplication* app = IApplication::GetCurrentApp()) app->Deactivate();
}

/// The game's own input panel, while everything else waits. Null when it was cancelled.
Text AskForText(const Text& title, const Text& text, int mode, const Text& positive, const Text& negative) {
    // Without an application there is no panel to show, and the answer is null as if it had been
    // cancelled.
    IApplication* app = IApplication::GetCurrentApp();
    if (!app) return nullptr;
    app->StartGUI_Input(title, text, mode, positive, negative);
    app->WaitForGUI();
    return app->GetGUI_Result() == Dialog::BUTTON_OK ? app->GetGUI_InputText() : nullptr;
}

/// The first two texts of an answer, null where there is none.
std::array<Text, 2> Pair(std::vector<Text> answer) {
    // Resizing pads a short answer and cuts a long one, so both elements can be read even when the
    // list came back empty.
    answer.resize(2);
    return {answer[0], answer[1]};
}

TarvexPlugin::PanelResult ToPanelResult(const std::vector<Text>& answer) {
    const std::array<Text, 2> texts = Pair(answer);
    return {texts[0], texts[1]};
}

}  // namespace

// Returns a result code and not the button's position: the host's answer is an index into the
// captions, and the entry of the same index in results is the code.
int TarvexPlugin::ShowDialog(int type, const Text& title, const Text& msg, const Text& buttons) {
    return RunOnUiThread([&] {
        Deactivate();
        // No dialog is shown here in this setting; -1 goes back to the caller instead.
        if (Config::GUI_DIALOG) return -1;
        if (AndroidPlugin::GetInstance()) return Utility<int>(u"showDialog", {type, title, msg, buttons});
        const Dialog::Buttons shown = Dialog::GetButtons(type, buttons);
        std::vector<std::string> captions;
        for (const Text& caption : shown.captions) {
            captions.push_back(caption.ToUtf8());
        }
        const int answer = host::dialogs::Show(title.ToUtf8(), msg.ToUtf8(), captions);
        return port::At(shown.results, answer);
    });
}

void TarvexPlugin::ShowToast(const Text& text, int duration) {
    RunOnUiThread([&] {
        if (AndroidPlugin::GetInstance())
            Utility(u"showToast", {text, duration});
        else
            host::dialogs::Toast(text.ToUtf8(), duration > 0);
    });
}

TarvexPlugin::PanelResult TarvexPlugin::ShowFepPanel(const Text& title, const Text& text, int mode,
                                                     const Text& positive, const Text& negative,
                                                     int maxLength) {
    return RunOnUiThread([&] {
        Deactivate();
        // This function waits for its answer and refuses to do so when the game's own panel is
        // configured. StartFepPanel does work in that setting.
        if (Config::GUI_INPUTPANEL)
            throw port::NotSupportedException(u"\t\t<<< DA ME DEATH >>>\tCustom Keyboard Change! [A]\t\t");
        if (!AndroidPlugin::GetInstance()) {
            // The game's panel yields a single text, which fills both halves of the result; after
            // a cancel both are null.
            const Text answer = AskForText(title, text, mode, positive, negative);
            return PanelResult{answer, answer};
        }
        return ToPanelResult(Utility<std::vector<Text>>(
            u"showInputPanel", {title, text, mode, positive, negative, maxLength}, {text, text}));
    });
}

void TarvexPlugin::StartFepPanel(const Text& title, const Text& text, int mode, const Text& positive,
                                 const Text& negative, int maxLength) {
    RunOnUiThread([&] {
        // IsFepPanelFinish and GetFepPanelResult test the same condition. Change it in all three
        // together, or they would ask a panel that was never started.
        if (!Config::GUI_INPUTPANEL && AndroidPlugin::GetInstance())
            Utility(u"startInputPanel", {title, text, mode, positive, negative, maxLength});
        else
            App().StartGUI_Input(title, text, mode, positive, negative);
    });
}

bool TarvexPlugin::IsFepPanelFinish() {
    return RunOnUiThread([] {
        return !Config::GUI_INPUTPANEL && AndroidPlugin::GetInstance() ? Utility<bool>(u"isInputPanelFinish")
                                                                       : App().IsEndGUI();
    });
}

TarvexPlugin::PanelResult TarvexPlugin::GetFepPanelResult() {
    return RunOnUiThread([] {
        if (!Config::GUI_INPUTPANEL && AndroidPlugin::GetInstance())
            return ToPanelResult(Utility<std::vector<Text>>(u"getInputPanelResult"));
        // Any end other than the OK button gives an empty result, which tells a cancel from a
        // confirmed text.
        if (App().GetGUI_Result() != Dialog::BUTTON_OK) return PanelResult{};
        return PanelResult{App().GetGUI_InputText(), App().GetGUI_InputText()};
    });
}

// Waits for the input and hands back the text to use: the new one, or the given one unchanged
// after a cancel.
Text TarvexPlugin::ImeOnBlock(const Text& text, int displayMode, int inputMode) {
    return RunOnUiThread([&] {
        Deactivate();
        if (AndroidPlugin::GetInstance())
            return Utility<Text>(u"imeOnBlock", {text, displayMode, inputMode}, text);
        const Text answer = AskForText(u"", text, inputMode, u"OK", u"Cancel");
        return answer ? answer : text;
    });
}

// Only opens the choice and returns; the answer is fetched later. The game's own form serves when
// it is configured or when there is no Android.
void TarvexPlugin::StartLanguagePanel(const std::vector<Text>& languages, int index,
                                      const Text& customPackLocation, int mode) {
    RunOnUiThread([&] {
        Deactivate();
        if (!Config::FORM_LANGUAGESELECT && AndroidPlugin::GetInstance()) {
            Utility(u"startLanguagePanel", {languages, index, customPackLocation, mode});
            return;
        }
        languageDialog = Make<LanguageSelectForm>(languages, index, customPackLocation);
        port::Checked(FormManagerBase::GetInstance()).Push(languageDialog);
    });
    // Runs on both ways, since the return above leaves only the lambda.
    Language::SaveNewLanguage();
}

bool TarvexPlugin::IsLanguagePanelFinish() {
    // With the game's own form configured this is true at once, without a look at the form.
    return Config::FORM_LANGUAGESELECT || Utility<bool>(u"isLanguagePanelFinish", {}, true);
}

std::array<Text, 2> TarvexPlugin::GetLanguagePanelResult() {
    return RunOnUiThread([] {
        if (!Config::FORM_LANGUAGESELECT && AndroidPlugin::GetInstance())
            return Pair(Utility<std::vector<Text>>(u"getLanguagePanelResult"));
        // Taking the form out releases it after this call, so a second call gets two null texts.
        const Ref<LanguageSelectForm> form = std::exchange(languageDialog, nullptr);
        return form ? form->GetResults() : std::array<Text, 2>();
    });
}

}  // namespace tarvex
