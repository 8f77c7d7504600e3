#pragma once

#include "base/app/CommonControl.h"
#include "base/port/Core.h"
#include "framework/core/TypeWrapper.h"

namespace tarvex {
class TfNotify;
}

namespace tarvex::framework {

class FormEngine;
class ServiceHub;
class TfAppData;
class TfBootFormEngine;
class TfCoin;
class TfDataPack;
class TfDebugFormEngine;
class TfFormBase;
class TfFukidashi;
class TfGameBanner;
class TfGamePad;
class TfGameView;
class TfMenuComponent;
class TfPopupMessageComponent;
class TfSaveManager;
class TfSpFormEngine;
class TfTalkFormEngine;
class TfTouchEffect;
class TfTouchGuide;

/// Starts the framework, and knows which of its classes a game has replaced.
class TarvexEngine {
  public:
    /// Bound by the framework's own classes, then by the game's.
    struct Types {
        static inline TypeWrapper<TfAppData> AppData;
        static inline TypeWrapper<TfSaveManager> SaveManager;
        static inline TypeWrapper<TfGameBanner> GameBanner;
        static inline TypeWrapper<TfGamePad> GamePad;
        static inline TypeWrapper<TfGameView> GameView;
        static inline TypeWrapper<TfTouchEffect> TouchEffect;
        static inline TypeWrapper<TfDataPack> DataPack;
        static inline TypeWrapper<ServiceHub> TarvexService;
        static inline TypeWrapper<TfCoin> Coin;
        static inline TypeWrapper<TfNotify> Notify;  // belongs to the online services
        static inline TypeWrapper<TfFukidashi> Fukidashi;
        static inline TypeWrapper<tarvex::CommonControl> EventProcedure;
        static inline TypeWrapper<TfTouchGuide> TouchGuide;
        static inline TypeWrapper<TfPopupMessageComponent> PopupMessageComponent;
        static inline TypeWrapper<TfMenuComponent> MenuComponent;
        static inline TypeWrapper<tarvex::CommonControl> CommonControl;

        struct FormEngine {
            using Any = framework::FormEngine;
            static inline TypeWrapper<Any> Boot, Dialog, Game, Title, Action;
            static inline TypeWrapper<Any> Notice;  // gifts and news; belongs to the online services
            static inline TypeWrapper<TfDebugFormEngine> Debug;
            static inline TypeWrapper<TfTalkFormEngine> Talk;
            static inline TypeWrapper<TfSpFormEngine> Sp;
        };
    };

    static TarvexEngine& GetInstance();

    /// Binds the framework's own classes.
    void Awake();
    /// Makes the services and the game's application data.
    void Init();
    /// Called by the application data: opens the saves, the system record, the surfaces and the texts, and
    /// makes the boot form, which may be null, the only form.
    void Start(const Ref<TfFormBase>& boot);
    /// Back to the boot form, after a change of the language.
    void Reboot();
    /// The objects of the run go, the last made first.
    void Finish();

  private:
    Ref<TfSaveManager> saveManager_;
    Ref<ServiceHub> service_;
    Ref<TfAppData> apdat_;
    Ref<TfFormBase> bootForm_;
};

}  // namespace tarvex::framework
