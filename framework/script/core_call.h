#pragma once

#include "framework/script/core_objects.h"

// A service as a member that works in the session of its object, whatever the thread's is.
template <class Result, class... Arguments>
auto CallInSession(Result (*service)(Arguments...)) {
    return [service](CoreObject& self, Arguments... arguments) -> Result {
        return RunInStackGlobal(*self.StackGlobal(), [&]() -> Result { return service(arguments...); });
    };
}
