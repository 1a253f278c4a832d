#!/usr/bin/env bash
# Installs the Debian packages that are needed to build and run the program. Does nothing if all are installed.
set -euo pipefail

. /etc/os-release
if [ "${VERSION_ID:-}" = 12 ]; then only_here=(clang-16 libclang-rt-16-dev llvm-16)
else only_here=(clang-19 libclang-rt-19-dev llvm-19 qt6-svg-plugins); fi
packages=(
  "${only_here[@]}" build-essential cmake ninja-build ccache mold pkg-config unzip
  qt6-base-dev qt6-base-dev-tools qt6-svg-dev qt6-image-formats-plugins qt6-translations-l10n
  fonts-dejavu-core fonts-liberation2
  libsqlite3-dev libssl-dev libcurl4-openssl-dev ca-certificates unixodbc-dev libsqliteodbc
  libpcre2-dev libpugixml-dev nlohmann-json3-dev libqpdf-dev libxlsxwriter-dev
  libminizip-dev libfreexl-dev libcups2-dev xdg-utils locales
  libgtest-dev libgmock-dev libbenchmark-dev
)

missing=()
for package in "${packages[@]}"; do
  [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
done
[ ${#missing[@]} -gt 0 ] || exit 0

as_root=()
if [ "$(id -u)" -ne 0 ]; then
  as_root=(sudo)
  { command -v sudo > /dev/null && sudo true; } ||
    { echo "An administrator has to install these packages: ${missing[*]}" >&2; exit 1; }
fi
"${as_root[@]}" apt-get update -q
"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -yq --no-install-recommends "${missing[@]}"
