// The size and position of a form in relation to the host's window.

#include "framework/forms/basis_zel_form.h"
#include "framework/forms/form_layout.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/settings.h"
#include "platform/components/messages.h"
#include "platform/controls/look.h"
#include "platform/controls/screen.h"
#include "platform/runtime/handles.h"

namespace {

constexpr int DesktopFrameWidth = 4;  // around the host's desktop

int AskHost(qint32 host, HostMeasure measure) { return int(SendTo(host, HostMessage::WindowMeasure, measure)); }

// Returns the height of a task bar at the bottom of the screen, if it is always visible.
int GetTaskBarHeight(const TForm& form) {
    return Screen().MonitorRect(form).bottom() - Screen().WorkAreaRect(form).bottom();
}

}  // namespace

int TBasisZelForm::MainFormHEIGHT() const { return AskHost(hostWindow_, HostHeight); }
int TBasisZelForm::MainFormWidth() const { return AskHost(hostWindow_, HostWidth); }
TForm::TWindowState TBasisZelForm::MainFormWindowsState() const {
    return TWindowState(AskHost(hostWindow_, HostWindowState));
}

void TBasisZelForm::ApplyHostConstraints() {
    if (IsWebDesktopStyle()) return CenterInHost(0);
    LoadFormLayout(*this);
    if (BorderStyle() == bsNone) return;
    constexpr int usualBar = 40;
    const int reserve = GetTaskBarHeight(*this) + (MainFormWindowsState() == wsMaximized ? usualBar : 0);
    hostConstraints_ =
        QSize(MainFormWidth(), MainFormHEIGHT() - (reserve > 0 ? reserve : usualBar) - DesktopFrameWidth);
}

void TBasisZelForm::CenterInHost(int margin) {
    const QSize size = Visible() ? QSize(Width(), Height()) : WantedSize().expandedTo(Look::SmallestForm);
    Position = poDesigned;
    SetLeft(std::max(margin, (MainFormWidth() - size.width()) / 2));
    SetTop(std::max(margin, (MainFormHEIGHT() - size.height()) / 2));
}

// A desktop in a browser shows nothing outside its own window, so the form must stay inside.
void TBasisZelForm::StayInsideHost() {
    constexpr int margin = 2;
    const int width = MainFormWidth();
    const int height = MainFormHEIGHT();
    SetMaximumSize(width, height);
    if (!QRect(margin, margin, width - margin, height - margin).contains(QRect(Left(), Top(), Width(), Height())))
        CenterInHost(margin);
}

// If the host has a desktop window of its own, a maximised form fills only that. On a small screen it uses the whole
// screen.
std::optional<QRect> TBasisZelForm::MaximizedBounds() {
    constexpr QSize smallScreen(1366, 768);
    const auto* desktop = ObjectOf<TForm>(qint32(SendTo(hostWindow_, HostMessage::DesktopForm)));
    if (!desktop || !desktop->Visible()) return {};
    const QRect monitor = Screen().MonitorRect(*this);
    const bool isLarge = monitor.width() > smallScreen.width() && monitor.height() > smallScreen.height();
    if (monitor != Screen().MonitorRect(*desktop) || !(isLarge || IsWebDesktopStyle())) return {};
    return QRect(desktop->Left() + DesktopFrameWidth, monitor.top() + AskHost(hostWindow_, HostTopOffset),
                 MainFormWidth(), MainFormHEIGHT());
}

void TBasisZelForm::LimitToHostDesktop() {
    if (const auto room = MaximizedBounds()) SetMaximumSize(room->width(), room->height());
}
