#!/usr/bin/env bash
# Presses random keys and clicks at random in every program, with the sanitizers: scripts/hard_use.sh [STEPS [SEED]]
# Each program runs in its own process, so that one crash doesn't hide the next. JOBS processes run in parallel. If one
# fails, its log with all steps stays in build/hard_use.
set -euo pipefail
cd "$(dirname "$0")/.."
jobs=${JOBS:-$(nproc)} preset=${PRESET:-sanitize}
cmake --preset "$preset" >/dev/null
cmake --build --preset "$preset" --target module_office_tests -j "$jobs"
export QT_QPA_PLATFORM=offscreen HARD_USE_TELLS=1 HARD_USE_STEPS=${1:-200} HARD_USE_SEED=${2:-$RANDOM}
export tests=build/$preset/bin/module_office_tests logs=build/hard_use
rm -rf $logs
mkdir -p $logs
"$tests" --gtest_list_tests --gtest_filter='*HardUse.BreaksNothing*' | grep -oP '/\K\d+(?= )' |
  xargs -P "$jobs" -I{} sh -c 'timeout 900 $tests --gtest_filter="*HardUse*/{}" >$logs/{}.log 2>&1 &&
    grep ^Reached: $logs/{}.log && rm $logs/{}.log || true' |
  awk -F: '{ times[$2] += $3; programs[$2] += $3 > 0 }
           END { for (kind in times) print kind ": " times[kind] " in " programs[kind] " programs" }' | sort
failed=$(ls $logs)
echo "Seed $HARD_USE_SEED, $HARD_USE_STEPS steps. Failed: ${failed:-none}"
[ -z "$failed" ]
