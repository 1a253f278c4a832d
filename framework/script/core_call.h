#pragma once

#include "framework/script/core_objects.h"

// Makes a function a member of a script object. The function runs in the object's session, whichever session the thread
// has.
template <class Result, class... Arguments>
auto CallInSession(Result (*service)(Arguments...)) {
    return [service](CoreObject& self, Arguments... arguments) -> Result {
        return RunInStackGlobal(*self.StackGlobal(), [&]() -> Result { return service(arguments...); });
    };
}
