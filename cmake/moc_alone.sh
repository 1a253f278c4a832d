#!/bin/sh
# Runs Qt's moc (its path is filled in by CMake) without the include folders. It needs nothing of the included headers,
# and reading them takes it thirty times as long, again after each change to any of them.
for argument; do
  shift
  case $argument in -I*) ;; *) set -- "$@" "$argument" ;; esac
done
exec "@MOC@" "$@"
