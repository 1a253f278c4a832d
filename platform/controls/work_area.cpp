/*
 * Turns the work area of a form's screen into form sizes, less fixed allowances for title and
 * borders.
 */
#include "platform/controls/work_area.h"

#include "platform/controls/form.h"
#include "platform/controls/screen.h"

namespace {
constexpr int TitleHeight = 30, BorderWidth = 4;
}

void FillWorkArea(TForm& form) {
    const QRect room = Screen().WorkAreaRect(form);
    // An area of 1920 by 1040 gives 1912 by 1006.
    form.SetBounds(room.left(), room.top(), room.width() - 2 * BorderWidth, room.height() - TitleHeight - BorderWidth);
}

QSize RoomInWorkArea(const TForm& form) {
    // The title's height counts twice because a centred form has equal space above and below.
    return Screen().WorkAreaRect(form).size() - QSize(2 * BorderWidth, 2 * TitleHeight);
}
