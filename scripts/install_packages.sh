#!/usr/bin/env bash
# Installs the Debian packages that building and running need; does nothing when they are all there.
set -euo pipefail

packages=(
  build-essential clang-16 libclang-rt-16-dev llvm-16 cmake ninja-build ccache mold pkg-config unzip
  qt6-base-dev qt6-base-dev-tools libqt6svg6-dev qt6-translations-l10n fonts-dejavu-core fonts-liberation2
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
[ "$(id -u)" -eq 0 ] || as_root=(sudo)
"${as_root[@]}" apt-get update -q
"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -yq --no-install-recommends "${missing[@]}"
