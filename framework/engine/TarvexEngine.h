#pragma once

#include "base/port/Core.h"
#include "framework/core/EngineTypes.h"

namespace tarvex::framework {

class TfFormBase;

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

  private:
    Ref<TfSaveManager> saveManager_;
    Ref<ServiceHub> service_;
    Ref<TfAppData> apdat_;
    Ref<TfFormBase> bootForm_;
};

}  // namespace tarvex::framework
