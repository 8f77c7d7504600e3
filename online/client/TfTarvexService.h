#pragma once

#include "online/hub/TarvexBase.h"

namespace tarvex {
class ITarvexServiceData;
class TfNotify;
}  // namespace tarvex

namespace tarvex::framework {

struct Gift {
    enum class Creators { Compensation, Push };
    Creators Creator = Creators::Compensation;
    Text Data;  // an item, or "@" and a script

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
};

/// The hub as the framework has it: set up by its settings, saved by the save manager, with a check of the
/// version at the start, and with gifts.
class TfTarvexService : public TarvexBase {
  public:
    /// Gives the framework the classes of the services. A game then binds its own.
    static void BindClasses();
    /// Makes one when there is none.
    static TfTarvexService& GetInstance();
    static void CreateInstance();

    TfTarvexService();
    ~TfTarvexService() override;
    void Construct();

    // For the boot form
    static inline Text DefaultPubHost, DefaultDevHost;
    static inline int DefaultNetworkLevel = NETLEVEL_LOW;
    static inline bool DefaultAutoConnect = false;
    // With Enable the framework initialises it before any form, with these.
    bool Enable = false;
    Text PubHost, DevHost;
    int NetworkLevel = NETLEVEL_LOW;

    using TarvexBase::Init;
    void Init(int appliVersion, const std::optional<Bytes>& state) override;
    bool IsEnabled() const override { return Enable; }
    bool AutoConnect() const override { return DefaultAutoConnect; }
    void Finish() override;
    void Save() override;
    void SaveAll() override;

    /// Opens the notice that hands them over. UI thread.
    static void AddGift(Gift::Creators creator, const Text& data) { AddGift(creator, std::span(&data, 1)); }
    static void AddGift(Gift::Creators creator, std::span<const Text> data);
    std::deque<Gift> gifts_;  // the oldest first

    int GetValuesNum() const override;
    Text GetValue(int index) const override;
    void RemoveValue(int index) override;
    void AddPushGift(const Text& gift) override;
    int GetGiftsNum() const override { return static_cast<int>(gifts_.size()); }
    void ShowGifts() override;

    void DrawLanguageButton(Graphics& g, float x, float y, const std::function<void()>& onChanged) override;
    bool TouchLanguageButton(TouchEvent& e) override;
    void ShowLanguageForm() override;

  protected:
    /// Whether a pushed gift holds anything that this game knows; the others are dropped.
    virtual bool CanGrant(const Text& /*gift*/) const { return false; }

    void OnInit() override;
    using TarvexBase::OnStart;
    void OnStart(const Text& processName) override;
    void OnLoad(InputStream& stream) override;
    void OnWrite(OutputStream& stream) override;
    void OnNewGame(int take) override;
    void OnLoadGame(InputStream& stream) override;
    void OnWriteGame(OutputStream& stream) override;

  private:
    void ReadRecords(InputStream& stream, void (ITarvexServiceData::*load)(ByteView));
    void WriteRecords(OutputStream& stream, Bytes (ITarvexServiceData::*write)());

    Ref<TfNotify> notify_;
    std::vector<ITarvexServiceData*> data_;
};

}  // namespace tarvex::framework
