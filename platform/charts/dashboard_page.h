#pragma once

#include "platform/controls/win_control.h"

class TDashboardCard;

// A page with widgets side by side. The program controls it by calls (see page_call.h): InitWidget, AddWidget,
// RefreshWidget, ToggleLoading, RemoveWidget and ExportChartImage. When the user wants to export widget 12, the page
// calls OnLink with "Export_12" or "ImageExport_12".
class TDashboardPage : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(TNotifyEvent OnDocumentComplete MEMBER OnDocumentComplete)
    Q_PROPERTY(TLinkEvent OnLink MEMBER OnLink)

public:
    using TLinkEvent = Event<TObject*, const QString&>;

    explicit TDashboardPage(TComponent* owner = nullptr);

    // Calls OnDocumentComplete later, after the events that are being handled now.
    void Open();
    // InitWidget adds a widget. Any other call for a widget that the page doesn't have, for example because the user
    // has closed it, does nothing.
    void ExecScript(const QString& call);
    const QString& ImageExport() const { return imageExport_; }  // a data: URL, set by ExportChartImage
    TDashboardCard* Card(int id) const;                          // null for none

    QString NoDataText;
    TNotifyEvent OnDocumentComplete;
    TLinkEvent OnLink;

protected:
    bool HandleWidgetEvent(QEvent& event) override;

private:
    void AddCard(int id, const QString& title);
    void RemoveCard(int id);
    void ArrangeCards();

    std::vector<TDashboardCard*> cards_;  // the Tag of a card is its id
    QString imageExport_;
};
