# What ./play and ./check share. Sourced with the repository as the current folder.

say() { printf '\033[1m%s\033[0m\n' "$*"; }

fail() {
    printf 'Cannot go on: %s\n' "$*" >&2
    exit 1
}

install_packages() {
    # Elsewhere than on Debian, CMake says what is missing.
    command -v dpkg-query >/dev/null || return 0
    # Debian keeps its packages up to date in the background, and for that while nobody else may install any.
    local wanted installed missing apt="env DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=600"
    wanted=$(grep -Ev '^(#|$)' scripts/packages.txt | sort)
    installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u)
    missing=$(comm -23 <(echo "$wanted") <(echo "$installed") | xargs)
    [ -n "$missing" ] || return 0

    say "Installing $missing"
    if [ "$(id -u)" != 0 ]; then
        # Asks for the password, if need be, and says why when sudo is missing or refuses.
        sudo -l $apt >/dev/null ||
            fail "as root, please run: apt-get update; apt-get install --no-install-recommends $missing"
        apt="sudo $apt"
    fi
    # A new desktop fetches the package lists by itself. Meanwhile nobody else can, and apt does not wait for that.
    if ! $apt update -qq; then
        say "Not all package lists could be fetched. Trying again in 30 seconds."
        sleep 30
        $apt update -qq
    fi
    # A source that is out of reach must not keep the others from being used. Often it is the disc from which Debian was
    # installed: without an input apt does not wait for that.
    $apt install -y -q --no-install-recommends $missing </dev/null ||
        fail "the packages could not be installed; apt's reason is above."
}

# Without them the tests that need one are skipped, so a failure here is only reported.
unpack_test_packages() {
    command -v apt-get >/dev/null || return 0
    local package folder=build/unpacked
    mkdir -p $folder
    for package in $(grep -Ev '^(#|$)' scripts/test-packages.txt); do
        [ -f "$folder/$package.done" ] && continue
        say "Unpacking $package"
        (cd $folder && apt-get download -qq "$package" && dpkg-deb -x "$package"_*.deb . && touch "$package.done") ||
            say "$package could not be fetched; its tests will be skipped."
    done
}

check_options="-DCMAKE_BUILD_TYPE=Debug -DVISTREL_TESTS=ON -DVISTREL_WERROR=ON -DVISTREL_SANITIZE=address,undefined"

# build NAME TARGETS [CMAKE OPTIONS...]: builds into build/NAME, and the content into build/content.
build() {
    local folder=build/$1 targets=$2 configured turn
    shift 2
    # Of two builds in one folder, each takes away files that the other still needs.
    mkdir -p "$folder"
    exec {turn}<"$folder"
    flock -n $turn || { say "Waiting for the build that is running in $folder" && flock $turn; }
    configured=$(cat "$folder/configured" 2>/dev/null)
    if [ "$configured" != "$PWD: $*" ]; then
        # CMake must forget what was set up for g++ 12, or before the repository was moved or copied: it would refuse to
        # go on, or build the original.
        [[ $configured = "$PWD: "* ]] && grep -qs 'CXX_COMPILER:.*clang' "$folder/CMakeCache.txt" ||
            rm -rf "$folder/CMakeCache.txt" "$folder/CMakeFiles"
        say "Configuring $folder"
        command -v ninja >/dev/null && export CMAKE_GENERATOR=Ninja
        cmake -S . -B "$folder" --log-level=WARNING "$@" >/dev/null || fail "CMake could not configure; its reason is above."
        echo "$PWD: $*" >"$folder/configured"
    fi
    say "Building $folder"
    # With its heap in huge pages the compiler is faster, in a virtual machine by a quarter.
    GLIBC_TUNABLES=glibc.malloc.hugetlb=1:glibc.malloc.top_pad=$((64 << 20)) \
        cmake --build "$folder" --parallel "${JOBS:-$(nproc)}" --target $targets ||
        fail "the build failed; the first error is above."
    exec {turn}<&-
}
