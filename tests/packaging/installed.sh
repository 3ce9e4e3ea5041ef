#!/bin/sh -e
# installed.sh CMAKE BUILD: installs into an empty folder and connects from there, as a new user who isn't root.
build=$2
here=$(mktemp -d)
trap 'kill $transmitter 2>/dev/null; rm -rf "$here"' EXIT
fail() { echo "$*" >&2; exit 1; }
"$1" --install "$build" --prefix "$here/usr" >/dev/null
cd "$here"
for file in usr/bin/corvane usr/bin/loopgate usr/bin/busgate $(find usr -name '*.so'); do
    if ldd "$file" | grep -F -e "not found" -e "$build/"; then fail "$file needs what isn't installed"; fi
done

# `picture` is the program with somebody who presses "Connect".
cp "$build/bin/picture" usr/bin
libraries=$(dirname "$(find "$here/usr" -name libqortools.so)")
user=
[ "$(id -u)" != 0 ] || user="setpriv --reuid=65534 --regid=65534 --clear-groups"
chmod 755 .
mkdir home
[ -z "$user" ] || chown 65534:65534 home
cp "$(dirname "$0")/../thread.supp" home
cat >home/settings <<END
[HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\Ports]
COM1="$here/line"
[HKEY_CURRENT_USER\\Software\\QOR\\Corvane II v2.6\\Comm]
DeviceAddress=1
END
connect() {
    $user env -i HOME="$here/home" XDG_RUNTIME_DIR="$here/home" CORVANE_SETTINGS="$here/home/settings" \
        LD_LIBRARY_PATH="$libraries" ASAN_OPTIONS="$ASAN_OPTIONS" \
        TSAN_OPTIONS="$TSAN_OPTIONS suppressions=$here/home/thread.supp" usr/bin/picture home/values.png 2>&1
}
"$build/bin/transmitter" --link "$here/line" </dev/null >/dev/null &
transmitter=$!
until [ -e line ]; do kill -0 $transmitter; sleep 0.1; done
before=$(find usr -printf '%p %s %T@\n')

chmod 000 line
connect | grep -q dialout || fail "a port without permission isn't named as one"
chmod 666 line
connect || fail "no connection"
[ "$before" = "$(find usr -printf '%p %s %T@\n')" ] || fail "the program wrote beside itself"
