#pragma once

#include "platform/controls/win_control.h"

class TDashboardCard;

// Widgets side by side. Its host drives it by calls (see page_call.h): InitWidget, AddWidget, RefreshWidget,
// ToggleLoading, RemoveWidget and ExportChartImage. It asks its host by the links "Export_12" and "ImageExport_12".
class TDashboardPage : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(TNotifyEvent OnDocumentComplete MEMBER OnDocumentComplete)
    Q_PROPERTY(TLinkEvent OnLink MEMBER OnLink)

public:
    using TLinkEvent = Event<TObject*, const QString&>;

    explicit TDashboardPage(TComponent* owner = nullptr);

    // OnDocumentComplete follows when the events under way are done.
    void Open();
    // A call for a widget that the page doesn't have, as one that the user closed, does nothing.
    void ExecScript(const QString& call);
    const QString& ImageExport() const { return imageExport_; }  // a data address, left by ExportChartImage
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

    std::vector<TDashboardCard*> cards_;  // with their ids in Tag
    QString imageExport_;
};
