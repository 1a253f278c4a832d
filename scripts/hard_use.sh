#!/usr/bin/env bash
# Random keys and clicks in every program, under the sanitizers: scripts/hard_use.sh [STEPS [SEED]]
# Each program has a process of its own, so that one crash doesn't hide the next. What fails stays in build/hard_use.
set -euo pipefail
cd "$(dirname "$0")/.."
preset=${PRESET:-sanitize}
cmake --preset "$preset" >/dev/null
cmake --build --preset "$preset" --target module_office_tests
export QT_QPA_PLATFORM=offscreen ASAN_OPTIONS=detect_leaks=0 HARD_USE_STEPS=${1:-200} HARD_USE_SEED=${2:-$RANDOM}
export tests=build/$preset/bin/module_office_tests logs=build/hard_use
rm -rf $logs
mkdir -p $logs
"$tests" --gtest_list_tests --gtest_filter='*HardUse.BreaksNothing*' | grep -oP '/\K\d+(?= )' |
  xargs -P "$(nproc)" -I{} sh -c 'timeout 900 $tests --gtest_filter="*HardUse*/{}" >$logs/{}.log 2>&1 && rm $logs/{}.log || true'
failed=$(ls $logs)
echo "Seed $HARD_USE_SEED, $HARD_USE_STEPS steps. Failed: ${failed:-none}"
[ -z "$failed" ]
