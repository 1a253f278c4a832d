#!/usr/bin/env bash
# Makes the pictures of README.md and KILAVUZ.md again: scripts/pictures.sh
# They are taken by the test that goes through the first month of the guide. Run this after a window has changed, and
# look at the pictures.
set -euo pipefail
cd "$(dirname "$0")/.."
preset=${PRESET:-release}
cmake --preset "$preset" >/dev/null
cmake --build --preset "$preset" --target module_office_tests
rm -rf build/pictures
QT_QPA_PLATFORM=offscreen "build/$preset/bin/module_office_tests" --gtest_filter='Guide.*'
mkdir -p pictures
rm -f pictures/*.png
cp build/pictures/*.png pictures/
