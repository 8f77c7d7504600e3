/*
 * Wraps POSIX and std::filesystem calls so that a missing file becomes a plain result and other
 * failures become exceptions that carry the path. OpenDataFolder makes the player's folder, locks
 * it and then records its name; until then DataFolder is empty. From then on MakeFolder, which
 * Write, Rename and Copy go through, refuses to make that folder again. Write fills a neighbouring
 * file with a suffix of its own and renames it, and List leaves such files out.
 */
#include "host/Files.h"

#include "host/Error.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <utility>

namespace fs = std::filesystem;

namespace host::files {
namespace {

// What a write that was cut off leaves behind. The next write of the same file replaces it.
constexpr std::string_view kUnfinished = ".unfinished~";

// A read-only file system counts as denied access too.
[[noreturn]] void Throw(std::error_code code, std::string_view path) {
    const std::string what(path);
    if (code == std::errc::permission_denied || code == std::errc::operation_not_permitted ||
        code == std::errc::read_only_file_system)
        throw AccessDenied(code, what);
    throw std::system_error(code, what);
}

// Call it straight after the failure, since another system call could overwrite errno.
[[noreturn]] void ThrowErrno(std::string_view path) {
    Throw(std::error_code(errno, std::generic_category()), path);
}

// With a file called a, the path a/b gives not_a_directory, and b is just as missing.
bool IsMissing(const std::error_code& code) {
    return code == std::errc::no_such_file_or_directory || code == std::errc::not_a_directory;
}

// Turns the errors of std::filesystem into ours.
template <class Action>
auto Do(std::string_view path, Action action) {
    try {
        return action();
    } catch (const fs::filesystem_error& error) {
        Throw(error.code(), path);
    }
}

class Descriptor {
  public:
    // O_CLOEXEC keeps the descriptor from programs this one starts; an inherited copy would hold
    // the data folder's lock beyond our end. The mode matters only with O_CREAT.
    Descriptor(const std::string& path, int flags) : number_(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~Descriptor() {
        if (number_ >= 0) close(number_);
    }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;

    bool IsOpen() const { return number_ >= 0; }
    int Number() const { return number_; }
    // For callers that must know whether closing failed. The number is given up first, so the
    // destructor doesn't close it again.
    bool Close() { return close(std::exchange(number_, -1)) == 0; }

  private:
    int number_;
};

fs::file_status StatusOf(std::string_view path) {
    std::error_code code;
    const fs::file_status status = fs::status(fs::path(path), code);
    // A missing path passes as not_found; the type none means that the status couldn't be learned.
    if (status.type() == fs::file_type::none && !IsMissing(code)) Throw(code, path);
    return status;
}

std::string ParentOf(std::string_view path) {
    const std::size_t slash = path.find_last_of('/');
    if (slash == std::string_view::npos) return ".";
    // "/a" has its slash at 0 and still keeps one character, "/"; "/a/b" gives "/a".
    return std::string(path.substr(0, std::max<std::size_t>(slash, 1)));
}

std::string dataFolder;

// Two copies of the program would write into each other's saves. The lock ends with the process.
void LockDataFolder(const std::string& folder) {
    // Static, because closing the descriptor gives up the lock. A second call drops the first lock
    // before it asks for the new one.
    static std::optional<Descriptor> held;
    held.emplace(folder, O_RDONLY | O_DIRECTORY);
    // A file system without locks is no reason not to play.
    if (held->IsOpen() && flock(held->Number(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        throw Error("The game is running already with the data in " + folder +
                    ". Close it, or name another folder with --data.");
}

}  // namespace

void OpenDataFolder(std::string_view path) {
    std::string folder(path);
    if (folder.empty()) {
        const char* data = std::getenv("XDG_DATA_HOME");
        const char* home = std::getenv("HOME");
        if (data && *data == '/')
            folder = std::string(data) + "/store-game";
        else if (home && *home)
            folder = std::string(home) + "/.local/share/store-game";
        else
            throw Error("No home folder to keep the player's data in: name a folder with --data");
    }
    // Asked before the folder is made, so that one that was there already keeps its permissions.
    const bool isNew = !IsFolder(folder);
    MakeFolder(folder);
    // It may hold the player's account.
    if (isNew) Do(folder, [&] { fs::permissions(folder, fs::perms::owner_all); });
    LockDataFolder(folder);
    // Comes last, since canonical needs an existing folder. The absolute result still holds when
    // the working folder changes, and MakeFolder compares paths with it.
    dataFolder = Do(folder, [&] { return fs::canonical(folder).string(); });
}

const std::string& DataFolder() {
    return dataFolder;
}

const std::string& TempFolder() {
    struct Folder {
        std::string path = Do("the folder for temporary files",
                              [] { return (fs::temp_directory_path() / "store-game-XXXXXX").string(); });
        Folder() {
            // mkdtemp writes the real name over the six X in path and makes the folder for this
            // user alone.
            if (!mkdtemp(path.data())) ThrowErrno(path);
        }
        ~Folder() {
            // An exception from a destructor would end the program, so leftovers are accepted.
            std::error_code ignored;
            fs::remove_all(path, ignored);
        }
    };
    static const Folder folder;
    return folder.path;
}

std::optional<std::vector<std::uint8_t>> Read(std::string_view path) {
    const Descriptor file(std::string(path), O_RDONLY);
    if (!file.IsOpen()) {
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        ThrowErrno(path);
    }
    std::vector<std::uint8_t> content;
    struct stat facts {};
    if (fstat(file.Number(), &facts) != 0) ThrowErrno(path);
    // Opening a folder for reading succeeds, so it has to be told apart here.
    if (S_ISDIR(facts.st_mode)) Throw(std::make_error_code(std::errc::is_a_directory), path);
    // One byte more shows the end without another round.
    content.resize(facts.st_size > 0 ? static_cast<std::size_t>(facts.st_size) + 1 : 4096);
    std::size_t length = 0;
    while (true) {
        const ssize_t got = read(file.Number(), content.data() + length, content.size() - length);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) ThrowErrno(path);
        if (got == 0) break;
        length += static_cast<std::size_t>(got);
        // A full buffer has to grow, because a read into no space returns 0 and would pass for the
        // end. A file of 100 bytes gets 101 and never comes here unless it grows meanwhile.
        if (length == content.size()) content.resize(length * 2);
    }
    content.resize(length);
    return content;
}

void Write(std::string_view path, std::span<const std::uint8_t> content) {
    // The unfinished file lies in the same folder, so that rename can swap the content in one
    // step.
    const std::string folder = ParentOf(path), target(path), unfinished = target + std::string(kUnfinished);
    MakeFolder(folder);

    // Two threads that write the same file must not share its unfinished one.
    static std::array<std::mutex, 16> locks;
    // The same path picks the same lock. Different paths may share one, which costs nothing but
    // waiting.
    const std::lock_guard lock(locks[std::hash<std::string>{}(target) % locks.size()]);

    Descriptor file(unfinished, O_WRONLY | O_CREAT | O_TRUNC);
    if (!file.IsOpen()) ThrowErrno(path);
    const auto fail = [&] {
        const int reason = errno;
        unlink(unfinished.c_str());
        errno = reason;
        ThrowErrno(path);
    };
    // write may take just a part of the content, and a signal may interrupt it before it takes
    // any.
    for (std::span<const std::uint8_t> rest = content; !rest.empty();) {
        const ssize_t put = write(file.Number(), rest.data(), rest.size());
        if (put >= 0)
            rest = rest.subspan(static_cast<std::size_t>(put));
        else if (errno != EINTR)
            fail();
    }
    // The order matters: the content must be on the disk before the name points to it, or a crash
    // could leave the name with half a file.
    if (fsync(file.Number()) != 0 || !file.Close() || rename(unfinished.c_str(), target.c_str()) != 0) fail();

    // The new name lasts only when the folder is on the disk as well.
    const Descriptor parent(folder, O_RDONLY | O_DIRECTORY);
    if (parent.IsOpen()) fsync(parent.Number());
}

void Write(std::string_view path, std::string_view content) {
    Write(path, std::span(reinterpret_cast<const std::uint8_t*>(content.data()), content.size()));
}

bool IsFile(std::string_view path) {
    return fs::is_regular_file(StatusOf(path));
}
bool IsFolder(std::string_view path) {
    return fs::is_directory(StatusOf(path));
}

std::int64_t Size(std::string_view path) {
    if (!IsFile(path)) return -1;
    return Do(path, [&] { return static_cast<std::int64_t>(fs::file_size(fs::path(path))); });
}

void MakeFolder(std::string_view path) {
    // The player's folder has been there. Were it made again, an empty one would hide that it is gone.
    const bool isOurs = path == dataFolder || path.starts_with(dataFolder + "/");
    // The slash keeps /data2 from counting as inside /data. Before OpenDataFolder the recorded
    // name is empty and nothing is held back.
    if (!dataFolder.empty() && isOurs && !IsFolder(dataFolder))
        Throw(std::make_error_code(std::errc::no_such_file_or_directory), dataFolder);
    Do(path, [&] { fs::create_directories(fs::path(path)); });
}

bool Remove(std::string_view file) {
    std::error_code code;
    const bool isRemoved = fs::remove(fs::path(file), code);
    if (code && !IsMissing(code)) Throw(code, file);
    return isRemoved;
}

bool RemoveTree(std::string_view path) {
    std::error_code code;
    const std::uintmax_t count = fs::remove_all(fs::path(path), code);
    if (code && !IsMissing(code)) Throw(code, path);
    // On an error count is the largest number and not 0, so code has to be asked as well.
    return !code && count > 0;
}

void Rename(std::string_view from, std::string_view to) {
    MakeFolder(ParentOf(to));
    Do(from, [&] { fs::rename(fs::path(from), fs::path(to)); });
}

void Copy(std::string_view from, std::string_view to) {
    // Without this, a folder copied onto an existing one would mix with its content.
    if (StatusOf(to).type() != fs::file_type::not_found)
        Throw(std::make_error_code(std::errc::file_exists), to);
    MakeFolder(ParentOf(to));
    Do(from, [&] { fs::copy(fs::path(from), fs::path(to), fs::copy_options::recursive); });
}

std::vector<std::string> List(std::string_view folder) {
    std::vector<std::string> names;
    if (!IsFolder(folder)) return names;
    Do(folder, [&] {
        const fs::path root(folder);
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(root)) {
            if (!entry.is_regular_file()) continue;
            std::string name = entry.path().lexically_relative(root).generic_string();
            if (!name.ends_with(kUnfinished)) names.push_back(std::move(name));
        }
    });
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace host::files
