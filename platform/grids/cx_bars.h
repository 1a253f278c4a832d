#pragma once

#include <QWidget>

class CxGridWidget;

// The bar above the table. The user drops column titles here to group by their columns. A click on a title here
// reverses its order, and a click on its cross removes the column from the groups.
class CxGroupBar : public QWidget {
public:
    explicit CxGroupBar(CxGridWidget& grid);

protected:
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent* event) override;

private:
    std::vector<QRect> TitleRects() const;
    CxGridWidget& grid_;
};

// The bar under the table, with the summaries of all records that pass the filter.
class CxFooter : public QWidget {
public:
    explicit CxFooter(CxGridWidget& grid);

protected:
    void paintEvent(QPaintEvent*) override;

private:
    CxGridWidget& grid_;
};

// Shows the filters of the columns, so that the user sees why rows are missing. Its cross removes all filters.
class CxFilterBar : public QWidget {
public:
    explicit CxFilterBar(CxGridWidget& grid);
    QString Text() const;

protected:
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent* event) override;

private:
    QRect Cross() const { return QRect(0, 0, height(), height()); }
    CxGridWidget& grid_;
};
