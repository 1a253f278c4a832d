#pragma once

#include "framework/forms/zel_form.h"
#include "framework/visuals/custom_grafik.form.h"
#include "framework/visuals/dw_engine.h"

// A window with one visual, whose data set runs in the window thread.
class TFrmCustomGrafik : public TZelForm, public TFrmCustomGrafikComponents {
    Q_OBJECT

public:
    // If `filters` is given, the visual is read from the database again.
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
