# For run and test: brings the packages that this Debian machine lacks.
packages="g++ cmake ninja-build ccache libsqlite3-dev qt6-base-dev qt6-qpa-plugins fonts-dejavu-core libgtest-dev libgmock-dev libmodbus-dev"
missing=
for p in $packages; do
    [ "$(dpkg-query -W -f '${db:Status-Status}' "$p" 2>/dev/null)" = installed ] || missing="$missing $p"
done
if [ -n "$missing" ]; then
    root=
    [ "$(id -u)" = 0 ] || root=sudo
    echo "Installing$missing"
    $root apt-get update -q
    $root env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends $missing
fi
