/*
 * Runs work in forked children, so that a crash, a hang or an escaped error ends only the child
 * and reaches the parent as an exit status. StartProcess forks, sets handlers and timers, runs the
 * work and leaves by _exit; EndsWell waits for the child. The throw function of the C++ runtime is
 * replaced here by one that first keeps the stack of the throw, which Fail prints later. Saves
 * makes its game data in such processes too.
 */
#include "tests/game/rough/Trial.h"

#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/S.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <malloc.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <ctime>

namespace game::rough {
namespace {

namespace fs = std::filesystem;

constexpr int kLongestWait = 250;  // seconds

/// Printed as places in the program, which `addr2line -Cfpe PROGRAM` turns into lines.
struct Stack {
    void Take() { depth = backtrace(calls, std::size(calls)); }
    void Print() const {
        std::fputs("  at", stdout);
        // Entry 0 is the capture itself and is left out. Places in other libraries are dropped by
        // comparing their load base with that of Watch. The addresses are those to return to, just
        // after the call, so 1 is taken off to land within the call.
        for (int i = 1; i < depth; ++i) {
            Dl_info place, program;
            if (dladdr(calls[i], &place) && dladdr(reinterpret_cast<void*>(&Watch), &program) &&
                place.dli_fbase == program.dli_fbase)
                std::printf(" %#tx", static_cast<char*>(calls[i]) - static_cast<char*>(place.dli_fbase) - 1);
        }
        std::puts("");
    }

    void* calls[20];
    int depth;
};

/// The program catches what is thrown in a frame long before a trial hears of it.
thread_local Stack lastThrow;
thread_local const char* lastError = "nothing";

/// The fixture's own errors only say that there was another before.
void NoteError(const std::type_info& type) {
    // The comparison is exact: classes derived from runtime_error, such as system_error, are still
    // noted.
    if (type == typeid(std::runtime_error)) return;
    lastThrow.Take();
    lastError = type.name();
}

// _exit runs no destructors or exit handlers and flushes nothing, hence the flush by hand before
// it.
[[noreturn]] void FailHere(const char* why) {
    std::printf("%s\n", why);
    Stack here;
    here.Take();
    here.Print();
    std::fflush(stdout);
    _exit(1);
}

bool HasSanitizer() {
    return dlsym(RTLD_DEFAULT, "__asan_init") != nullptr;
}

std::clock_t watchedSince;  // in work

/// On a crowded machine, who works gets on slowly.
void FailUnlessItWorks(int /*signal*/) {
    // std::clock counts processor time, the alarm real time. Less than 4 seconds of work in 250
    // means that the process sits waiting; otherwise it gets another 250.
    if (std::clock() - watchedSince < 4 * CLOCKS_PER_SEC) FailHere("it waits for ever");
    watchedSince = std::clock();
    alarm(kLongestWait);
}

void CatchDisasters() {
    std::signal(SIGALRM, FailUnlessItWorks);
    std::signal(SIGPROF, [](int) { FailHere("it hangs"); });
    if (HasSanitizer()) return;  // which tells more, and needs the memory
    for (const int crash : {SIGSEGV, SIGFPE, SIGBUS, SIGILL, SIGABRT})
        std::signal(crash, [](int number) { FailHere(strsignal(number)); });
    // 1 << 30 bytes are 1 GiB. Beyond it an allocation fails, and operator new calls the handler
    // set below.
    constexpr rlimit kMemory{1 << 30, 1 << 30};
    setrlimit(RLIMIT_DATA, &kMemory);
    std::set_new_handler([] { FailHere("it asks for too much memory"); });
}

/// In a few seconds, what most of a career would bring: means, and nearly all that there is to find.
void MakeGrownGame(support::Game& game) {
    game.NewQuietGame();
    PlayerData& player = PlayerData::GetInstance();
    for (auto* found : {&player.menu_find, &player.product_find, &player.customer_find, &player.clerk_find,
                        &player.item_find, &player.type_find_, &player.pr_find_, &player.alliance_nego_find})
        std::fill(found->begin(), found->end(), true);
    S::Year = 8;
    S::Rank = 40;
    AppData::AddMoney(20'000'000);
    AppData::AddIdea(900);
    AppData::AddKPoint(500);
    for (int i = 0; i < 3; ++i)
        support::store::SellAnything(support::store::PlaceAnywhere(support::store::kShelf));
    game.Steps(2500);
}

}  // namespace

int Setting(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

// Children forked later share these pages, so what either side writes is seen by the other. The
// pages start zeroed and are not unmapped.
void* MapShared(std::size_t bytes) {
    void* memory = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    return memory;
}

pid_t StartProcess(const std::function<void()>& work) {
    // Text still in the buffer would be copied by the fork and printed twice.
    std::fflush(stdout);
    const pid_t process = fork();
    if (process < 0) throw std::system_error(errno, std::generic_category(), "fork");
    if (process > 0) return process;

    // Loading again and again is faster when freed memory stays with the process.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    // The handlers come before the timers, since SIGALRM and SIGPROF would otherwise end the
    // process without a word.
    CatchDisasters();
    Watch();
    try {
        work();
    } catch (const std::exception& error) {
        Fail(error.what());
    }
    std::fflush(stdout);
    // The child must not return into the caller's code, which goes on in the parent.
    _exit(0);
}

void Fail(const std::string& why) {
    std::printf("%s; last thrown: %s\n", why.c_str(), lastError);
    lastThrow.Print();
    std::fflush(stdout);
    _exit(1);
}

bool EndsWell(pid_t process) {
    int status = -1;
    // The raw status is 0 only after a normal exit with code 0, so death by a signal counts as
    // failure too.
    return waitpid(process, &status, 0) == process && status == 0;
}

void Watch() {
    // Counts processor time and fires once: 15 seconds, or 100 under the slower sanitizer.
    const itimerval work{{}, {HasSanitizer() ? 100 : 15, 0}};
    setitimer(ITIMER_PROF, &work, nullptr);
    watchedSince = std::clock();
    alarm(kLongestWait);
}

Saves::Saves() {
    const auto make = [&](const char* name, void (*play)(support::Game&)) {
        const fs::path data = folder_.Path() / name;
        const pid_t process = StartProcess([&] {
            support::Game game({.data = data});
            play(game);
            game.Save();
        });
        if (!EndsWell(process)) throw std::runtime_error(std::string("no save: ") + name);
        return data;
    };
    early.push_back(make("new", [](support::Game& game) { game.NewStockedGame(); }));
    if (const char* career = std::getenv("ROUGH_SAVES")) {
        // Years 1 to 6 join the new game in early, which makes seven; years 7 to 11 make five in
        // late.
        for (int year = 1; year <= 11; ++year)
            (year < 7 ? early : late).push_back(fs::path(career) / ("year" + std::to_string(year)));
    } else {
        late.push_back(make("grown", MakeGrownGame));
    }
}

// Play happens on the copy, so the save itself stays as it was for later cases. All copies share
// one path, so only one can be in use at a time.
std::string Saves::Copy(const fs::path& save) const {
    const fs::path copy = folder_.Path() / "copy";
    fs::remove_all(copy);
    fs::copy(save, copy, fs::copy_options::recursive);
    return copy;
}

}  // namespace game::rough

// Every `throw` of this program comes by here.
extern "C" [[noreturn]] void NoteThrow(void* error, void* type, void (*destroy)(void*)) asm("__cxa_throw");
// Notes the error before passing it on, as the real function does not come back when it finds a
// handler. RTLD_NEXT looks past this definition to the runtime's own.
void NoteThrow(void* error, void* type, void (*destroy)(void*)) {
    game::rough::NoteError(*static_cast<const std::type_info*>(type));
    static const auto real = reinterpret_cast<decltype(&NoteThrow)>(dlsym(RTLD_NEXT, "__cxa_throw"));
    real(error, type, destroy);
    std::abort();
}
