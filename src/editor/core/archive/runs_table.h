#pragma once

#include "editor/core/archive/run_properties.h"
#include "editor/core/project/scheduler.h"

#include <QAbstractTableModel>
#include <QSortFilterProxyModel>

#include <set>
#include <variant>
#include <vector>

namespace tarvik::editor {

// A past run, or one that a schedule calls for.
struct RunDataStorage
{
    std::string scenario_name;
    std::optional<std::filesystem::path> project_file; // the archive
    DateTime start_time;
    std::variant<ScenarioEndStatus, ScenarioRunStatus> status;
    ScenarioExecutionMode execution_mode = ScenarioExecutionMode::MANUAL;
    bool is_scheduled = false;
    bool is_external = false; // a log that the user opened by hand; never a row of these tables
};

enum RunsDataIndices
{
    STATUS,
    EXECUTION_MODE,
    TIMESTAMP,
    PROJECT_NAME,
};

enum RunsDataRoles
{
    SORT_ROLE = Qt::UserRole,
    RAW_DATA_ROLE, // a RunDataStorage
    ICON_ROLE,     // path of a resource
};

// The columns that past and scheduled runs share. The window shows both kinds in one table.
class RunDataModel : public QAbstractTableModel
{
    Q_OBJECT

public:
    using QAbstractTableModel::QAbstractTableModel;

    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& = {}) const override { return 4; }
    QVariant data(const QModelIndex& index, int role = Qt::DisplayRole) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role = Qt::DisplayRole) const override;

protected:
    void append(const std::vector<RunDataStorage>& rows);
    void replace(std::vector<RunDataStorage> rows);

private:
    std::vector<RunDataStorage> all_run_data_;
};

// The archives of a folder. Of each it reads only the properties, and only once.
class FolderRunDataModel final : public RunDataModel
{
    Q_OBJECT

public:
    using RunDataModel::RunDataModel;

    void set_source_folder(const std::filesystem::path& folder); // throws NotADirectoryError
    bool canFetchMore(const QModelIndex& parent = {}) const override;
    void fetchMore(const QModelIndex& parent = {}) override;

private:
    std::vector<std::filesystem::path> unread_files() const;

    std::filesystem::path source_folder_;
    std::set<std::filesystem::path> read_files_; // also those that are damaged
};

class ScheduledRunDataModel final : public RunDataModel
{
    Q_OBJECT

public:
    using RunDataModel::RunDataModel;

    void set_scenarios(const std::vector<ScenarioRun>& runs);
};

// Scheduled runs first, then the past ones, each the latest first.
class RunDataProxyModel final : public QSortFilterProxyModel
{
    Q_OBJECT

public:
    explicit RunDataProxyModel(QObject* parent = nullptr);
};

}
