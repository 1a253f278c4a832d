#include "platform/controls/work_area.h"

#include "platform/controls/form.h"
#include "platform/controls/screen.h"

void FillWorkArea(TForm& form) {
    constexpr int title = 30, border = 4;
    const QRect room = Screen().WorkAreaRect(form);
    form.SetBounds(room.left(), room.top(), room.width() - 2 * border, room.height() - title - border);
}
