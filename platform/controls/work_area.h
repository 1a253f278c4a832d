#pragma once

#include <QSize>

class TForm;

// Makes a form that isn't shown yet as large as the screen, with room for its title.
void FillWorkArea(TForm& form);
// The largest size, without its frame, that a centred form can have if the frame is to be visible, too.
QSize RoomInWorkArea(const TForm& form);
