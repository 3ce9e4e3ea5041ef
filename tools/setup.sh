# For run and test: brings the packages that this Debian machine lacks, and makes sure that a build can start.
packages="g++ cmake ninja-build ccache libsqlite3-dev qt6-base-dev qt6-qpa-plugins qt6-wayland fonts-dejavu-core libgtest-dev libgmock-dev libmodbus-dev"
missing=
mkdir -p build
: >>build/apt.log  # says at once that nothing can be written here
for p in $packages; do
    [ "$(dpkg-query -W -f '${db:Status-Status}' "$p" 2>/dev/null)" = installed ] || missing="$missing $p"
done

apt() {
    until $as_root env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get "$@" >>build/apt.log 2>&1; do
        tail -n 2 build/apt.log | grep -q "Could not get lock" || { tail -n 30 build/apt.log >&2; exit 1; }
        echo "Another program is installing packages. Waiting for it."
        sleep 10
    done
}
if [ -n "$missing" ]; then
    install="install -y --no-install-recommends$missing"
    as_root=
    if [ "$(id -u)" != 0 ]; then
        as_root=sudo
    fi
    echo "Installing$missing"
    echo "On a new machine that is about 180 MB, and takes five minutes with the build. Its progress: build/apt.log"
    $as_root true || {
        echo "Root can install them:" >&2
        echo "apt-get update && apt-get $install" >&2
        exit 1
    }
    : >build/apt.log
    apt update -o Acquire::Retries=0 -o Acquire::http::Timeout=10
    grep -qE '^(Get|Hit):' build/apt.log || {
        echo "No server of packages can be reached. Is there a network?" >&2
        exit 1
    }
    apt $install
fi

# A build stays where it was made: after a move or a copy it starts afresh.
for cache in build/*/CMakeCache.txt; do
    [ ! -e "$cache" ] || [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")" -ef . ] || rm -r "${cache%/*}"
done
# What root builds or keeps for the owner of this folder stays his.
give_back() { [ "$(id -u)" != 0 ] || chown -Rh --reference=. build; }
[ -n "$CCACHE_DIR" ] || [ -O "$HOME" ] || export CCACHE_DIR="$PWD/build/ccache"
