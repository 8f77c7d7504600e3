#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/Progress.h"
#include "framework/core/FormEngine.h"
#include "framework/core/TfFormBase.h"
#include "framework/engine/TarvexEngine.h"

#include <exception>
#include <memory>

namespace tarvex::framework {

struct WindowInfo;

/// The support screen: sends all saves to the maker, or receives some by an inquiry code.
class TfSpFormEngine : public FormEngine, public ThreadInterface {
  public:
    static constexpr ThreadMode THMODE_SEND{0, u"THMODE_SEND", u"tarvex.framework.TfSpFormEngine", {}};
    static constexpr ThreadMode THMODE_RECV{1, u"THMODE_RECV", u"tarvex.framework.TfSpFormEngine", {}};

    /// With an error that is offered for sending; the application ends with the screen then.
    static void Show(std::exception_ptr error = nullptr) {
        const Ref<TfSpFormEngine> engine = As<TfSpFormEngine>(EngineTypes::FormEngine::Sp.Create());
        engine->Error = std::move(error);
        engine->ShowForm(FormStyles::Dialog);
    }

    /// All saves in one image.
    static Bytes SendSave();
    /// The saves of an image replace the player's, which stay in the folder that is returned; what is no
    /// image is ignored. Throws for a damaged one and when writing fails, and the player's saves are as
    /// before.
    static Text RecvData(ByteView image);

    std::exception_ptr Error;

    /// Once the screen is open. To receive saves it takes the inquiry code, a Text.
    void ThreadStart(const ThreadMode& mode, std::any args = {});

    void PostInit() override;
    bool PreUpdate() override;
    void PostDraw(Graphics& g) override;
    TouchValue GetTouchValue(int type, int index) override;
    bool SetTouchValue(int type, int value) override;
    void GetSoftLabels(std::optional<int>& left, std::optional<int>& right) override;

    std::any OnThreadExecute(const ThreadMode& mode, const std::any& args) override;
    void OnThreadSuccess(const ThreadMode& mode, const std::any& args, const std::any& result) override;
    bool OnThreadFailure(const ThreadMode& mode, const std::any& args,
                         const std::exception_ptr& error) override;

  protected:
    // The game tells about the player.
    virtual Text GetInfomation() { return u""; }
    virtual Text GetName() { return u""; }
    /// The saves have been replaced.
    virtual void OnReceived() {}

  private:
    void SendSaves();
    void AskForCode();
    void EnterCode();
    void OnReceiveImage(ByteView image);

    void DrawProgress(Graphics& g, int top, int bottom);
    void DrawMenu(Graphics& g, const WindowInfo& window) const;

    int connectFrame_ = 0;
    int select_ = 0;
    int dataSize_ = 0;  // of all saves, in bytes
    Text errorName_;
    Text recvId_ = u"";
    std::shared_ptr<Progress> progress_;
};

}  // namespace tarvex::framework
