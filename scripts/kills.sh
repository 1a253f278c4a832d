#!/usr/bin/env bash
# Kills the clerk's process at random moments of a year's saves, transfers, bank runs and vouchers: scripts/kills.sh [KILLS [SEED]]
# After each kill, the interrupted step must be stored completely or not at all, and each month's outputs must still
# agree. JOBS processes run in parallel, each through its own year, and share the kills. Their logs stay in build/kills.
set -euo pipefail
cd "$(dirname "$0")/.."
kills=${1:-1000} seed=${2:-$RANDOM} jobs=${JOBS:-$(nproc)} preset=${PRESET:-quick} logs=build/kills
cmake --preset "$preset" >/dev/null
cmake --build --preset "$preset" --target module_office_tests -j "$jobs"
rm -rf $logs
mkdir -p $logs
years=()
for ((job = 0; job < jobs; job++)); do
  QT_QPA_PLATFORM=offscreen KILLS=$(((kills + job) / jobs)) KILLS_SEED=$((seed + job)) "build/$preset/bin/module_office_tests" \
    --gtest_also_run_disabled_tests --gtest_filter='Kills.*AllThroughTheYear' >$logs/$job.log 2>&1 &
  years+=($!)
done
failed=0
for year in "${years[@]}"; do wait "$year" || failed=$((failed + 1)); done
grep -h '^Killed' $logs/*.log || true
echo "Seed $seed, $kills kills in $jobs years. Years that failed: $failed"
[ $failed = 0 ]
