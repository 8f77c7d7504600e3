# Sourced by ./play and ./check, which run in the root of the checkout.
set -euo pipefail

say() { printf '\n== %s\n' "$*"; }

fail() {
    printf '\nerror: %s\n' "$*" >&2
    exit 1
}

install_packages() {
    [ -O . ] || [ "$(stat -c %u .)" != "${SUDO_UID:-}" ] ||
        fail "run this without sudo: it asks for it itself, and the game would belong to root"
    command -v dpkg-query >/dev/null ||
        fail "this needs Debian or a system like it. On others install what packages.txt lists, then run:" \
            "cmake --preset release && cmake --build build/release --target game && build/release/game"
    local wanted missing unknown as_root=()
    wanted=$(sed 's/#.*//' packages.txt | xargs -n1 | sort)
    missing=$(comm -23 <(echo "$wanted") <(
        # shellcheck disable=SC2086
        dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort
    ) | xargs)
    [ -n "$missing" ] || return 0

    say "installing $missing"
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || fail "run this as root, or install these packages first: $missing"
        as_root=(sudo)
    fi
    as_root+=(env DEBIAN_FRONTEND=noninteractive apt-get -q)
    "${as_root[@]}" update || fail "the list of packages could not be fetched; missing: $missing"
    unknown=$(comm -23 <(tr ' ' '\n' <<<"$missing") <(apt-cache pkgnames | sort) | xargs)
    [ -z "$unknown" ] ||
        fail "this system has no packages of these names: $unknown." \
            "Write into packages.txt what they are called here, and run this again"
    # shellcheck disable=SC2086
    "${as_root[@]}" install -y --no-install-recommends $missing || fail "could not install: $missing"
}

# build PRESET TARGET...
build() {
    local preset=$1 folder=build/$1 begun cache
    shift
    say "building ($preset)"
    { mkdir -p "$folder" && [ -w "$folder" ] &&
        [ -z "$(find "$folder" ! -user "$(id -u)" ! -writable -print -quit)" ]; } ||
        fail "$(id -un) can't write to all of $PWD/build. If another user built there, remove it or give it to $(id -un)"
    # A build doesn't work anywhere but where it was begun.
    begun=$(sed -n 's/^CMAKE_CACHEFILE_DIR:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null) || true
    [ -z "$begun" ] || [ "$begun" -ef "$folder" ] || rm -rf "$folder"
    # ccache ends the build where it can't keep its files.
    { cache=$(ccache -k cache_dir) && mkdir -p "$cache" && [ -w "$cache" ]; } 2>/dev/null ||
        export CCACHE_DIR=$PWD/build/ccache
    [ -f "$folder/build.ninja" ] || cmake --preset "$preset" || fail "the build could not be set up (see above)"
    cmake --build "$folder" --target "$@" || fail "the build failed (see above)"
}
