#pragma once

#include "base/port/Log.h"

#include <set>
#include <string>
#include <unordered_set>
#include <utility>

namespace support {

/// Listens to what is drawn while it lives. One at a time.
class DrawingRecord : tarvex::LogListener {
  public:
    DrawingRecord();
    DrawingRecord(const DrawingRecord&) = delete;
    DrawingRecord& operator=(const DrawingRecord&) = delete;
    ~DrawingRecord() override;

    /// All letters since the last call, in the order in which they were drawn.
    port::Text TakeLetters();
    /// The texts that were laid out since the last call.
    std::set<port::Text> TakeLaidOut();
    /// Since the last call: errors, uneven drawing stacks, missing pictures, placeholders left in a text,
    /// numbers without commas, and Japanese in another language.
    std::set<std::string> TakeFaults();

  private:
    void OnRecvLog(const port::Text& line) override { faults_.insert("error: " + line.ToUtf8()); }
    void OnText(const port::Text& text);

    static inline DrawingRecord* current_ = nullptr;
    std::u16string letters_;
    std::unordered_set<port::Text> judged_, laidOut_;
    std::set<std::string> faults_;
};

}  // namespace support
