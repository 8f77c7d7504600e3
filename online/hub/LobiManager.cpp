#include "online/hub/LobiManager.h"

#include "base/bridge/TarvexPlugin.h"
#include "base/io/IntentUtil.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/strings/JLocale.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {

LobiManager::LobiManager() : country_(JLocale::GetDefault().GetCountry()) {}

void LobiManager::Open(int type, int number) const {
    if (!IsEnabled()) return;
    TarvexBase::GetInstance().SaveAll();
    Wire::Try(u"LobiManager: Open Lobi failed.", [&] {
        TarvexPlugin::LaunchLobi(IntentUtil::PackSendData(WriteSendData(type, number)), type, number);
    });
}

Bytes LobiManager::WriteSendData(int type, int number) const {
    OutputStream stream;
    StreamUtil::WriteInt(stream, Config::PID);
    StreamUtil::WriteLong(stream, number);
    if (type == TYPE_RANKING) StreamUtil::WriteArray(stream, GetScoreList(), 4);
    return std::move(stream).ToByteArray();
}

}  // namespace tarvex
