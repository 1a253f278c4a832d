/*
 * Carries out text calls on a set of cards and lays the cards out in a grid of two columns.
 * ExecScript parses a call, finds the card by the id in the first argument and passes the
 * remaining arguments on by position. cards_ holds just the cards on display, and adding, removing
 * or resizing leads to ArrangeCards. The export buttons report to the program through OnLink,
 * while the close button removes its card directly.
 */
#include "platform/charts/dashboard_page.h"

#include <QEvent>
#include <QPointer>
#include <QWidget>

#include "platform/charts/dashboard_card.h"
#include "platform/components/messages.h"
#include "platform/controls/bitmap.h"
#include "platform/controls/button.h"

static const ClassRegistration<TDashboardPage> registration;

TDashboardPage::TDashboardPage(TComponent* owner) : TWinControl(owner, new QWidget) {}

void TDashboardPage::Open() {
    // The QPointer becomes null if the page is deleted before the queued function runs.
    Queue([page = QPointer(this)] {
        if (page) page->OnDocumentComplete(page.data());
    });
}

void TDashboardPage::ExecScript(const QString& text) {
    if (text.isEmpty()) return;
    const PageValue call = ParsePageCall(text);
    const int id = call[0].text.toInt();
    // Comes before the lookup, so that the lookup finds the new card. If the id is already in use,
    // AddCard does nothing and the existing card only gets the loading state below.
    if (call.text == u"InitWidget") AddCard(id, call[1].text);
    TDashboardCard* const card = Card(id);
    if (!card) return;
    if (call.text == u"InitWidget") {
        card->SetLoading(call[3].text == u"true");
    } else if (call.text == u"AddWidget") {
        // Columns and axis titles go first, because SetData applies them.
        card->SetColumns(call[4]);
        card->SetAxisTitles(call[6][0].text, call[6][1].text);
        card->SetData(call[2].text.toInt(), call[3]);
    } else if (call.text == u"RefreshWidget") {
        // This call brings no columns or axis titles, so the ones stored by the last AddWidget
        // stay in use.
        card->SetData(call[1].text.toInt(), call[2]);
    } else if (call.text == u"ToggleLoading") {
        card->SetLoading(call[1].text == u"true");
    } else if (call.text == u"RemoveWidget") {
        RemoveCard(id);
    } else if (call.text == u"ExportChartImage") {
        imageExport_ = u"data:image/png;base64,"_s + QString::fromLatin1(card->Picture().ToBytes().toBase64());
    }
}

TDashboardCard* TDashboardPage::Card(int id) const {
    const auto found = std::ranges::find(cards_, id, &TDashboardCard::Tag);
    return found == cards_.end() ? nullptr : *found;
}

void TDashboardPage::AddCard(int id, const QString& title) {
    if (Card(id)) return;
    auto* const card = cards_.emplace_back(new TDashboardCard(this, title, NoDataText));
    card->Tag = id;
    // The handlers capture the id and not the card; RemoveCard looks the card up again when the
    // button is clicked.
    card->SaveImageButton->OnClick = [this, id](TObject*) { OnLink(this, u"ImageExport_"_s + QString::number(id)); };
    card->ExportButton->OnClick = [this, id](TObject*) { OnLink(this, u"Export_"_s + QString::number(id)); };
    card->RemoveButton->OnClick = [this, id](TObject*) { RemoveCard(id); };
    card->SetParent(this);
    ArrangeCards();
}

// The card is only hidden, and deleted with the page, because this may be called by the card's own button.
void TDashboardPage::RemoveCard(int id) {
    TDashboardCard* const card = Card(id);
    if (!card) return;
    card->Hide();
    // Once it is out of the list, the id is free again: a later InitWidget with the same id
    // creates a new card.
    std::erase(cards_, card);
    ArrangeCards();
}

// Rows are rounded up, and a card alone in the last row gets the full width. Five cards on a page
// of 606 by 306 make (5 + 1) / 2 = 3 rows, with cells of 300 by 100; the second card starts at x =
// 306 and is 294 wide, and the fifth has a cell of 600. Without cards `rows` is 0, but the loop
// that divides by it doesn't run.
void TDashboardPage::ArrangeCards() {
    constexpr int gap = 6, perRow = 2;
    const int count = int(cards_.size()), rows = (count + perRow - 1) / perRow;
    for (int i = 0; i < count; ++i) {
        const int row = i / perRow, beside = std::min(perRow, count - row * perRow);
        const int width = (ClientWidth() - gap) / beside, height = (ClientHeight() - gap) / rows;
        // Keeps the size positive when the page is smaller than its gaps.
        cards_[size_t(i)]->SetBounds(gap + i % perRow * width, gap + row * height, std::max(1, width - gap),
                                     std::max(1, height - gap));
    }
}

bool TDashboardPage::HandleWidgetEvent(QEvent& event) {
    if (event.type() == QEvent::Resize) ArrangeCards();
    return TWinControl::HandleWidgetEvent(event);
}

#include "moc_dashboard_page.cpp"
