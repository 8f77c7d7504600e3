#pragma once

#include "framework/core/TfFormBase.h"

#include <any>
#include <atomic>
#include <map>

namespace tarvex::framework {

/// Runs a job that talks to a server on a worker, and shows that it is busy meanwhile. Then it closes and
/// hands the result over, or tells the player what went wrong.
class HttpForm : public TfFormBase {
  public:
    static constexpr int FORMID_HTTP = 909;

    struct ResultData {
        void Add(const Text& key, std::any value) { data_[key] = std::move(value); }
        /// Empty for an unknown key.
        std::any Get(const Text& key) const { return HasKey(key) ? data_.at(key) : std::any(); }
        bool HasKey(const Text& key) const { return data_.contains(key); }

        std::map<Text, std::any> data_;
        bool Succeed = false;
        std::exception_ptr Exception;
        Text Error;  // for the player
    };
    using HttpMethod = std::function<void(HttpForm&, ResultData&)>;

    /// The first runs on the worker, the second on the UI thread; either may be empty.
    HttpForm(HttpMethod connectMethod, HttpMethod resultMethod);
    void SetConnectMethod(HttpMethod method) { connectMethod_ = std::move(method); }
    void SetResultMethod(HttpMethod method) { resultMethod_ = std::move(method); }

    bool ProcessError = true;  // a failure is shown in place of being handed over
    bool IsCancelable = false;

    Text ClassName() const override { return u"HttpForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

    virtual void ShowError(const Text& error);

  private:
    enum State { THSTATE_NONE, THSTATE_RUN, THSTATE_SUCCESS, THSTATE_FAILURE };

    void Run();

    HttpMethod connectMethod_, resultMethod_;
    ResultData resultData_;  // the worker's while it runs
    std::atomic<State> threadState_ = THSTATE_NONE;
};

}  // namespace tarvex::framework
