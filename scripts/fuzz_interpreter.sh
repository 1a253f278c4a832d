#!/usr/bin/env bash
# Looks for scripts that crash the script interpreter or exceed its time limit, with the sanitizers:
#
#     scripts/fuzz_interpreter.sh [SECONDS [CORES]]
#
# Needs the Debian packages clang and libclang-rt-dev. The scripts that it finds are in build/fuzz/finds, and
# `build/fuzz/fuzzer FILE` runs one of them again. Add a case for each to tests/script/finds.txt. Run this from time to
# time, and after changes to the interpreter.
set -euo pipefail
cd "$(dirname "$0")/.."
seconds=${1:-300}
cores=${2:-2}
out=build/fuzz
mkdir -p $out/objects $out/texts $out/finds

# The interpreter uses only these files of the platform.
sources=(platform/script/*.cpp tests/script/script_case.cpp tests/script/script_fuzzer.cpp
  platform/runtime/{clock,code_page,date_time,decimal,exceptions,machine,number_text,rounding,text,variant}.cpp)
sanitizers=-fsanitize=fuzzer,address,undefined
compile="$(command -v ccache || true) clang++ -std=c++20 -O1 -gline-tables-only -fPIC -ffp-contract=off -I. -DQT_NO_KEYWORDS
  $sanitizers -fno-sanitize-recover=undefined $(pkg-config --cflags Qt6Core)"
export compile out
printf '%s\n' "${sources[@]}" | xargs -P "$cores" -n 1 sh -c '$compile -c $0 -o $out/objects/$(basename $0).o'
clang++ $sanitizers $out/objects/*.o $(pkg-config --libs Qt6Core libpcre2-16) -o $out/fuzzer

# The fuzzer starts from the scripts of all cases, except those in limits.txt, whose huge texts would take all the time.
awk -v folder=$out/texts '/^=== /{ close(file); file = folder "/case" ++count; inside = 1; next }
  /^---$/{ inside = 0 } inside{ print > file }' $(ls tests/script/*.txt | grep -v limits)

$out/fuzzer -fork="$cores" -ignore_crashes=1 -max_total_time="$seconds" -print_funcs=0 -max_len=3000 -timeout=20 -rss_limit_mb=4096 \
  -ignore_timeouts=1 -ignore_ooms=1 -artifact_prefix=$out/finds/ $out/texts || true
ls $out/finds
[ -z "$(ls $out/finds)" ]
