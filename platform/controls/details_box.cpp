/*
 * Shows a message with expandable details, or passes the text alone to the application's message
 * box when there are no details or a DialogAnswers replies.
 */
#include "platform/controls/details_box.h"

#include <QApplication>
#include <QMessageBox>
#include <QPushButton>

#include "platform/controls/dialog_answers.h"
#include "platform/controls/screen.h"

void ShowDetailsBox(const QString& text, const QString& details, TApplication::TMessageKind kind) {
    if (details.isEmpty() || DialogAnswers::Current()) {
        Application().MessageBox(text, {}, kind);
        return;
    }
    QMessageBox box(QApplication::activeWindow());
    box.setWindowTitle(Application().Title());
    box.setTextFormat(Qt::PlainText);
    box.setText(text);
    box.setDetailedText(details);
    box.setIcon(kind == TApplication::Error ? QMessageBox::Critical : QMessageBox::Warning);
    QPushButton* const ok = box.addButton(u"&Tamam"_s, QMessageBox::AcceptRole);
    box.setDefaultButton(ok);
    box.setEscapeButton(ok);
    const TControl::TCursor cursor = Screen().Cursor();
    // A busy cursor set by the calling code would otherwise stay while the box waits for the user.
    Screen().SetCursor(TControl::crDefault);
    box.exec();
    Screen().SetCursor(cursor);
}
