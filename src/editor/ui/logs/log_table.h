#pragma once

#include "editor/core/archive/log_source.h"

#include <QAbstractTableModel>
#include <QHeaderView>
#include <QSortFilterProxyModel>

#include <set>

namespace tarvik::editor {

enum class LogColumn
{
    TIME,
    LEVEL,
    LOGGER,
    MESSAGE,
};

// The messages of a run, in the order of time.
class LogTableModel : public QAbstractTableModel
{
    Q_OBJECT

public:
    using QAbstractTableModel::QAbstractTableModel;

    void set_records(std::vector<LogRow> records);
    const std::vector<LogRow>& records() const { return records_; }
    void retranslate();

    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& = {}) const override { return 4; }
    QVariant data(const QModelIndex& index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

private:
    std::vector<LogRow> records_;
};

inline constexpr const char* LOG_LEVELS[]{"DEBUG", "INFO", "WARNING", "ERROR"};

// DEBUG, INFO, WARNING or ERROR. Nothing for other levels, which no filter hides.
std::string canonical_level(const std::string& level);

class LogLevelFilterProxyModel : public QSortFilterProxyModel
{
    Q_OBJECT

public:
    using QSortFilterProxyModel::QSortFilterProxyModel;

    const std::set<std::string>& levels() const { return levels_; }
    void set_levels(std::set<std::string> levels); // that are shown

protected:
    bool filterAcceptsRow(int row, const QModelIndex& parent) const override;
    bool lessThan(const QModelIndex& left, const QModelIndex& right) const override;

private:
    std::set<std::string> levels_{std::begin(LOG_LEVELS), std::end(LOG_LEVELS)};
};

// Offers a filter for one of its sections with the right mouse button, and marks it with a dot while some
// rows are hidden.
class FilterHeader : public QHeaderView
{
    Q_OBJECT

public:
    FilterHeader(LogColumn filtered, QWidget* parent);

    void set_filtered(bool is_filtered);

Q_SIGNALS:
    void filter_requested(QPoint place); // on the screen

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void paintSection(QPainter* painter, const QRect& place, int section) const override;

private:
    const int section_;
    bool is_filtered_ = false;
};

}
