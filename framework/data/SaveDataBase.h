#pragma once

#include "base/io/Property.h"
#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/TarvexException.h"

#include <optional>
#include <vector>

namespace tarvex::framework {

/// A newer version of the program has saved this: it is whole, but not for this one.
class NewerSaveException : public TarvexException {
  public:
    using TarvexException::TarvexException;
    Text Name() const override { return u"NewerSaveException"; }
};

/// A saved record: the values that a game declares, by their indexes, and a few blocks of the framework's
/// own.
class SaveDataBase {
  public:
    virtual ~SaveDataBase() = default;

    // In the order of their declaration: `save.ints[SAVEI_HOUR]`
    std::vector<XInt>& ints = property_.ints;
    std::vector<XLong>& lngs = property_.lngs;
    std::vector<XString>& strs = property_.strs;
    std::vector<std::optional<Bytes>>& bins = property_.bins;
    std::vector<std::optional<Bytes>> sysBins;

    Bytes Save() const;
    /// Values that aren't in the data keep their defaults. Throws for damaged data.
    void Load(ByteView data);
    /// Only the values, to look at a record that isn't to be played.
    void LoadValues(InputStream& stream);
    void DisposeBin() { property_.DisposeBin(); }

  protected:
    /// `values` has every value that the game declares, with its default.
    SaveDataBase(const Property& values, int sysBinCount)
        : sysBins(static_cast<std::size_t>(sysBinCount), Bytes()), property_(values) {}
    SaveDataBase(const SaveDataBase&) = delete;
    SaveDataBase& operator=(const SaveDataBase&) = delete;

    /// All that the record holds: a game may lay out anew what an older one has written.
    virtual void OnStored(XProperty& /*stored*/) {}
    /// The values are there, and nothing of the rest. Throws NewerSaveException for what can't be read here.
    virtual void OnValues() {}
    // The framework's part, and the game's after it
    virtual void OnInnerSerialize(OutputStream& /*stream*/) const {}
    virtual void OnInnerDeserialize(InputStream& /*stream*/) {}
    virtual void OnSerialize(OutputStream& /*stream*/) const {}
    virtual void OnDeserialize(InputStream& /*stream*/) {}

    void WriteSysBins(OutputStream& stream) const;
    /// Surplus blocks are dropped.
    void ReadSysBins(InputStream& stream);

  private:
    XProperty property_;
};

}  // namespace tarvex::framework
