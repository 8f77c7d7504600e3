/*
 * Loads single lines for classes that read them themselves, and decides when a record stops being
 * new. SetRead lists a new record with the serial of the current form, and FormClosed clears the
 * marks of those listed for the form that closes.
 */
#include "framework/data/BaseData.h"

#include "base/app/forms/FormManagerBase.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

/// New records that the player has looked at, with the form on which that happened.
struct Look {
    Ref<BaseData> record;
    std::int64_t form;  // its serial
};
std::vector<Look> alreadyRead;

}  // namespace

void BaseData::DoWithoutHeader() const {
    if (Class().format.LoadMode != DataLoad::None)
        throw port::FormatException(
            Concat(Class().name, u":定義データのヘッダにフィールド情報が存在しません"));
}

void BaseData::Load(const Text& line) {
    DoWithoutHeader();
    DataPointer p(line);
    OnLoad(p);
}

void BaseData::SetRead(bool read) {
    const Ref<BaseData> self = Self(this);
    // A record that is already listed keeps its first form.
    if (new_ && !read_ && std::ranges::find(alreadyRead, self, &Look::record) == alreadyRead.end()) {
        const FormManagerBase* forms = FormManagerBase::GetInstance();
        const Ref<FormBase> form = forms ? forms->GetCurrentForm() : nullptr;
        // With no form, or on the lowest one, there is no closing to wait for.
        if (!form || form == forms->GetDownForm()) {
            new_ = false;
        } else {
            alreadyRead.push_back({self, form->serial_});
        }
    }
    read_ = read;
}

void BaseData::FormClosed(const FormBase& form) {
    for (const Look& look : alreadyRead) {
        // read_ is cleared too, as SetRead lists only unread records: one that becomes new again
        // can be listed again.
        if (look.form == form.serial_) look.record->new_ = look.record->read_ = false;
    }
    std::erase_if(alreadyRead, [&](const Look& look) { return look.form == form.serial_; });
}

}  // namespace tarvex::framework
