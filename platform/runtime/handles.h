#pragma once

#include <QtGlobal>

class TObject;

// A handle is a 32-bit number that stands for an object in messages, scripts and settings. ObjectOf returns null when
// the object no longer exists. Numbers are not reused while the process runs.
qint32 HandleOf(TObject* object);  // 0 for null; an object keeps its handle
TObject* ObjectOf(qint32 handle);

template <class T>
T* ObjectOf(qint32 handle) {
    return dynamic_cast<T*>(ObjectOf(handle));
}
