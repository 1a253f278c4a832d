#pragma once

#include "framework/forms/zel_form.h"
#include "framework/visuals/custom_grafik.form.h"
#include "framework/visuals/dw_engine.h"

// One visual, filled in the window's own thread.
class TFrmCustomGrafik : public TZelForm, public TFrmCustomGrafikComponents {
    Q_OBJECT

public:
    // With filters the visual is read from the tables again.
    TFrmCustomGrafik(TComponent* owner, const TYerlesim& item, const VisualRestrictions* filters);

    void FormCreate(TObject* Sender);
    void CustomBrowserDocumentComplete(TObject* Sender);
    void CustomBrowserLink(TObject* Sender, const QString& link);

private:
    const TDWEngine Engine;
    const int FGorselId;
    ExportEntries ExportDataList;
};

void ShowCustomGrafik(TComponent* owner, const TYerlesim& item, const VisualRestrictions* filters = nullptr);
