/*
 * Holds the friend and line-up data and carries them through start, loading and saving. MyFriend
 * and MyLineup have no instances of their own here but are reached through the service. Each
 * reading method must match its writing one in records and order.
 */
#include "game/app/TarvexService.h"

#include "base/app/IApplication.h"
#include "base/io/StreamUtil.h"
#include "framework/core/FormManager.h"
#include "framework/core/TfAppData.h"
#include "framework/data/TfSaveManager.h"
#include "game/screens/online/Forms.h"

namespace game {

MyFriend& MyFriend::GetInstance() {
    return TarvexService::GetInstance().friend_;
}

MyLineup& MyLineup::GetInstance() {
    return TarvexService::GetInstance().lineup;
}

void TarvexService::OnInit() {
    TfTarvexService::OnInit();
    lineup.Init();
    friend_.ChooseInvitations();  // the language is known by now
}

void TarvexService::OnLoad(InputStream& stream) {
    // Friend first, then line-up, as OnWrite stores them. A missing record leaves that part as it
    // was.
    if (const std::optional<Bytes> record = StreamUtil::ReadBytes(stream)) friend_.Load(*record);
    if (const std::optional<Bytes> record = StreamUtil::ReadBytes(stream)) lineup.Load(*record);
}

void TarvexService::OnWrite(OutputStream& stream) {
    StreamUtil::WriteBytes(stream, friend_.Write());
    StreamUtil::WriteBytes(stream, lineup.Write());
}

void TarvexService::OnLoadGame(InputStream& stream) {
    // Unlike in OnLoad, a missing record is passed on as empty bytes, so LoadGame still runs.
    friend_.LoadGame(StreamUtil::ReadBytes(stream).value_or(Bytes()));
}

void TarvexService::OnWriteGame(OutputStream& stream) {
    StreamUtil::WriteBytes(stream, friend_.WriteGame());
}

void TarvexService::Save() {
    TfAppData::SaveSystem();
}

void TarvexService::SaveAll() {
    // Both variants of the game are written only if the manager's Save returns true; the system
    // data is saved either way.
    if (Checked(TfSaveManager::GetInstance()).Save()) {
        TfAppData::SaveGame(true);
        TfAppData::SaveGame(false);
    }
    Save();
}

void TarvexService::OnPreConnection(Text& url, std::optional<Bytes>& /*send*/) {
    // Other requests keep their address unchanged. The added part starts with an ampersand, so it
    // counts on a query being there already.
    if (!url.Contains(u"login.php")) return;
    url = Concat(url, u"&deviceid=", Checked(IApplication::GetCurrentApp()).GetAdvertisingId());
}

void TarvexService::ShowLanguageForm() {
    FormManager::GetInstance().Push(Make<game::LanguageForm>());
}

}  // namespace game
