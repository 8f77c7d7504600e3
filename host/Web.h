#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Requests over http and https. They progress on a thread of their own. Certificates are checked, a
/// redirect leads from https only to https, and a reply of more than `kMaxReply` bytes is an error.
namespace host::web {

inline constexpr std::size_t kMaxReply = std::size_t{64} << 20;

struct Transfer;

/// One request under way. Destroying it gives it up.
class WebRequest {
  public:
    /// GET without a body, POST with one, even with an empty one.
    explicit WebRequest(std::string_view url,
                        std::optional<std::span<const std::uint8_t>> body = std::nullopt);
    ~WebRequest();
    WebRequest(WebRequest&&) noexcept;
    WebRequest& operator=(WebRequest&&) noexcept;

    bool IsDone() const;
    /// Why it failed, empty when it didn't or isn't done. A status of 400 and above is a failure: "404 Not
    /// Found".
    std::string Error() const;
    /// The reply, also that of a failed request; empty while it isn't done.
    const std::vector<std::uint8_t>& Bytes() const;

  private:
    std::shared_ptr<Transfer> transfer_;
};

using Fields = std::vector<std::pair<std::string, std::string>>;
/// Posts the fields as a form does.
WebRequest PostForm(std::string_view url, const Fields& fields);

/// Whether this machine has a network at all; asks nobody outside.
bool IsReachable();

/// Opens an http, https or mailto address in the player's browser; false when that can't be done.
bool OpenInBrowser(std::string_view url);
/// The same for a folder of this machine, in the desktop's file browser.
bool OpenFolder(std::string_view path);

}  // namespace host::web
