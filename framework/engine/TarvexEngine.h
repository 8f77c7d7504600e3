#pragma once

#include "base/port/ClassInfo.h"
#include "base/port/Core.h"
#include "framework/core/EngineTypes.h"

#include <map>

namespace tarvex::framework {

class TfFormBase;
enum class FormStyles;

/// Starts the framework, and knows which of its classes a game has replaced.
class TarvexEngine {
  public:
    using Types = EngineTypes;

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

    /// Drops the scripts that wait. Games begin by TfAppData, which does this, too.
    static void NewGame();
    // TfAppData saves; the engine itself has nothing to keep.
    static void SaveGame() {}
    static void SaveSystem() {}

    /// The class that makes forms of a style, null while there is none. The last one that was set counts.
    static const port::ClassInfo<TfFormBase>* GetFormType(FormStyles formType);
    static void SetFormType(FormStyles formType, port::ClassInfo<TfFormBase> type);

  private:
    static inline std::map<FormStyles, port::ClassInfo<TfFormBase>> formTypeTable_;

    Ref<TfSaveManager> saveManager_;
    Ref<ServiceHub> service_;
    Ref<TfAppData> apdat_;
    Ref<TfFormBase> bootForm_;
};

}  // namespace tarvex::framework
