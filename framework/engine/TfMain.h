#pragma once

#include "base/app/IApplication.h"
#include "base/port/Core.h"
#include "framework/core/ErrorInfo.h"
#include "framework/core/FormManager.h"
#include "framework/engine/TarvexEngineInterface.h"

#include <exception>
#include <functional>
#include <memory>

namespace tarvex::framework {

/// The application of every game. What escapes a frame ends in a report, once a run, and closes the forms.
class TfMain : public IApplication, public ErrorInfo {
  public:
    /// The setting that holds the report until it is sent.
    static constexpr const char* PREF_ERROR = "@TFW_ERROR";

    /// `bindClasses` puts the game's classes in place of the framework's (TarvexEngine::Types) and registers
    /// its tables. It runs before anything is made.
    explicit TfMain(std::function<void()> bindClasses = {});
    ~TfMain() override;

  protected:
    void OnAwake() override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnDraw() override;

  private:
    void RunForms();
    void ReportCrash(const std::exception& error);
    Text MakeReport(const std::exception& error);
    void CloseForms(const std::function<void()>& openLast = {});

    std::function<void()> bindClasses_;
    TarvexEngineInterface engineSettings_;
    TarvexGameInterface gameSettings_;
    std::unique_ptr<FormManager> formManager_;
    bool crash_ = false;  // reported once
};

}  // namespace tarvex::framework
