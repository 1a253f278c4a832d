#include "module/common/stored_password.h"

#include "framework/foundation/scramblers.h"

void ConvertStoredPassword(QString& Text, bool Storing) {
    if (!Text.isEmpty()) Text = ScrambleTextDir(Text, Storing);
}
