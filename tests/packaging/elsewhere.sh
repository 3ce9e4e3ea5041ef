#!/bin/sh -e
# elsewhere.sh SOURCE: the build fits a folder with an awkward name, starts afresh when the folder has moved, and stays
# the folder's owner's when root has made it.
here=$(mktemp -d)
trap 'rm -rf "$here"' EXIT
mkdir "$here/corvane (1)"
cd "$here/corvane (1)"
tar -C "$1" --exclude='./build*' --exclude=./.git -c . | tar -x
cmake --preset release >/dev/null
(cd build/release && ninja -t commands) >commands
sh -n commands  # the shell can read them all

mv "$here/corvane (1)" "$here/moved"
cd "$here/moved"
. tools/setup.sh
cmake --preset release >/dev/null

[ "$(id -u)" = 0 ] || exit 0
chown 65534 .
give_back
[ -z "$(find build -user 0)" ]  # the owner could build no more
