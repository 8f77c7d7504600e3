/*
 * Gathers shared wrappers for the replaceable classes, so that other code can refer to them
 * without naming a game's own. The members are static inline: each is one object for the whole
 * program, and no instance of EngineTypes is needed. Forward declarations do for most of the
 * types, since here they are only template arguments.
 */
#pragma once

#include "base/app/CommonControl.h"
#include "base/port/Core.h"
#include "framework/core/TypeWrapper.h"

namespace tarvex {
// Lies outside the framework namespace; a declaration inside that one would name another class.
class TfNotify;
}

namespace tarvex::framework {

class FormEngine;
class ServiceHub;
class TfAppData;
class TfCoin;
class TfDataPack;
class TfDebugFormEngine;
class TfFukidashi;
class TfGameBanner;
class TfGamePad;
class TfGameView;
class TfMenuComponent;
class TfPopupMessageComponent;
class TfSaveManager;
class TfTalkFormEngine;
class TfTouchEffect;
class TfTouchGuide;

/// The classes that a game may replace by its own. Bound by the framework's, then by the game's.
struct EngineTypes {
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
    // The same type as CommonControl below, but an object of its own.
    static inline TypeWrapper<tarvex::CommonControl> EventProcedure;
    static inline TypeWrapper<TfTouchGuide> TouchGuide;
    static inline TypeWrapper<TfPopupMessageComponent> PopupMessageComponent;
    static inline TypeWrapper<TfMenuComponent> MenuComponent;
    static inline TypeWrapper<tarvex::CommonControl> CommonControl;

    // Inside this struct its own name hides the class FormEngine, hence the qualified alias.
    struct FormEngine {
        using Any = framework::FormEngine;
        static inline TypeWrapper<Any> Boot, Dialog, Game, Title, Action, Sp;
        static inline TypeWrapper<Any> Notice;  // gifts and news; belongs to the online services
        static inline TypeWrapper<TfDebugFormEngine> Debug;
        static inline TypeWrapper<TfTalkFormEngine> Talk;
    };
};

}  // namespace tarvex::framework
