#include "platform/controls/work_area.h"

#include "platform/controls/form.h"
#include "platform/controls/screen.h"

namespace {
constexpr int Title = 30, Border = 4;
}

void FillWorkArea(TForm& form) {
    const QRect room = Screen().WorkAreaRect(form);
    form.SetBounds(room.left(), room.top(), room.width() - 2 * Border, room.height() - Title - Border);
}

QSize RoomInWorkArea(const TForm& form) { return Screen().WorkAreaRect(form).size() - QSize(2 * Border, 2 * Title); }
