#!/usr/bin/env bash
# Looks for texts that crash the script interpreter or outlast its time limit, under the sanitizers:
#
#     scripts/fuzz_interpreter.sh [SECONDS [CORES]]
#
# Needs Debian's clang and libclang-rt-dev. What it finds lies in build/fuzz/finds; `build/fuzz/fuzzer FILE` runs one
# again. Each find becomes a case in tests/script/finds.txt. Run it from time to time, and after work on the machine.
set -euo pipefail
cd "$(dirname "$0")/.."
seconds=${1:-300}
cores=${2:-2}
out=build/fuzz
mkdir -p $out/objects $out/texts $out/finds

# The interpreter needs nothing of the platform but these.
sources=(platform/script/*.cpp tests/script/script_case.cpp tests/script/script_fuzzer.cpp
  platform/runtime/{clock,code_page,date_time,decimal,exceptions,machine,number_text,rounding,text,variant}.cpp)
sanitizers=-fsanitize=fuzzer,address,undefined
compile="$(command -v ccache || true) clang++ -std=c++20 -O1 -gline-tables-only -fPIC -ffp-contract=off -I. -DQT_NO_KEYWORDS
  $sanitizers -fno-sanitize-recover=undefined $(pkg-config --cflags Qt6Core)"
export compile out
printf '%s\n' "${sources[@]}" | xargs -P "$cores" -n 1 sh -c '$compile -c $0 -o $out/objects/$(basename $0).o'
clang++ $sanitizers $out/objects/*.o $(pkg-config --libs Qt6Core libpcre2-16) -o $out/fuzzer

# Each case is a text to start from, except those whose huge texts would take all the time.
awk -v folder=$out/texts '/^=== /{ close(file); file = folder "/case" ++count; inside = 1; next }
  /^---$/{ inside = 0 } inside{ print > file }' $(ls tests/script/*.txt | grep -v limits)

$out/fuzzer -fork="$cores" -ignore_crashes=1 -max_total_time="$seconds" -print_funcs=0 -max_len=3000 -timeout=20 -rss_limit_mb=4096 \
  -ignore_timeouts=1 -ignore_ooms=1 -artifact_prefix=$out/finds/ $out/texts || true
ls $out/finds
[ -z "$(ls $out/finds)" ]
