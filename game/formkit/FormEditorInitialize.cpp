/*
 * Prepares touch input and the pictures within texts. Init completes the handler table in Key,
 * then hands its entries to TfGameView twice, once under the state's own number and once for a new
 * id that it keeps in Key::KeyIds, and last starts the soft labels. InitPictograms decides whether
 * the sheet's frames must be registered with TextLayout and leaves that to AddPictograms.
 */
#include "game/formkit/FormEditorInitialize.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/text/TextLayout.h"
#include "base/port/Log.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/formkit/Key.h"
#include "game/formkit/SoftLabel.h"
#include "game/resid/Res.h"
#include "resid/icon.h"

namespace MyFormEditor::FormEditorInitialize {
namespace {

using tarvex::framework::TfGameView;

/// By their frames in the sheet.
constexpr Text kPictograms[] = {u"money",          u"idea",           u"kPoint",
                                u"pic_icon_empty", u"pic_icon_clean", u"pic_icon_knowledge",
                                u"pic_icon_person"};

void ChooseHandlers() {
    auto& handlers = Key::FUNC_ONTOUCH;
    handlers[Key::KEYENTER] = Key::OnTouchMappedKeyDown;
    for (const Key::STATE state : {Key::KEYPRESS, Key::KEYDOWN, Key::KEYUP}) {
        // An entry filled before Init stays; a null one gets its default here, before registration
        // reads the table.
        if (!handlers[state]) handlers[state] = state == Key::KEYUP ? Key::OnTouchKeyUp : Key::OnTouchKeyDown;
    }
}

}  // namespace

void Init() {
    static bool isInitialized_ = false;
    // The flag is set before the work, so a further call returns at once and creates no second set
    // of ids.
    if (std::exchange(isInitialized_, true)) return;
    ChooseHandlers();
    // Sprites use the number of the state itself; layouts take theirs from KeyIds.
    for (const Key::STATE state : Key::kStates) {
        // An Exception is logged and costs just this state; the loop goes on.
        try {
            TfGameView::RegistTouchComponent(state, 0, 0, 0, 0, state != Key::KEYCLICK, true,
                                             Key::FUNC_ONTOUCH[state]);
        } catch (const Exception& error) {
            tarvex::Log::Info(error);
        }
    }
    for (const Key::STATE state : Key::kStates)
        Key::KeyIds[state] = TfGameView::CreateTouchComponent(0, 0, 0, 0, state != Key::KEYCLICK, true,
                                                              Key::FUNC_ONTOUCH[state]);
    SoftLabel::Init();
}

void InitPictograms() {
    const auto* forms = tarvex::FormManagerBase::GetInstance();
    const Ref<tarvex::FormBase> current = forms ? forms->GetCurrentForm() : nullptr;
    if (current && current->ClassName() == u"BootForm") return;
    const Ref<Seb>& sheet = Res::GetSeb(Res::RESICON_SEB::ICON_PITOGRAPH);
    // The first name stands for all of them, since AddPictograms adds them in one go. If it is
    // tied to another sheet object, they are added again.
    const Ref<tarvex::Pictograph> known = tarvex::TextLayout::GetPictograph(kPictograms[0]);
    if (sheet && (!known || known->Seb != sheet)) AddPictograms();
}

void AddPictograms() {
    const Ref<Seb>& sheet = Res::GetSeb(Res::RESICON_SEB::ICON_PITOGRAPH);
    for (int frame = 0; frame < std::ssize(kPictograms); ++frame)
        tarvex::TextLayout::AddPictograph(kPictograms[frame], sheet, frame, 0, 1, frame == 0 ? -1 : 0, 0, 100,
                                          false);
}

}  // namespace MyFormEditor::FormEditorInitialize
