/*
 * Reads the CSV files of each table the game knows, joins their rows and stores them encrypted
 * under the table's file name. Mistakes do not stop the work: they gather in one list, from the
 * reading of the cells to files that belong to no table, so that a single run shows them all. The
 * bundles are written only if that list is empty. The tables must be read before the folder is
 * searched for unknown files, because reading them fills the set of known ones.
 */
#include "data/tables/ActivityOpenInfo.h"
#include "data/tables/ConfigTables.h"
#include "data/tables/Csv.h"
#include "data/tables/EncryptUtils.h"
#include "data/tables/StoredTable.h"
#include "engine/assets/Bundle.h"
#include "packer/Cache.h"
#include <iostream>
#include <set>

// Turns the CSV files of content/tables, content/texts and the generated calendar into tables.bundle and calendar.bundle.
namespace fs = std::filesystem;

using Findings = std::vector<std::string>;
// Tables that give no warning when they have no rows.
static const std::set<std::string> emptyOnPurpose = {"AdRewardConfig", "RewardSetInfoRU"};

// <name>.csv and <name>.<part>.csv; the texts are all files of their folder.
static std::vector<fs::path> FilesOf(const ConfigTables::Info &table, const fs::path &content, const fs::path &generated)
{
    const bool texts = table.name == "LanguageInfo";
    std::vector<fs::path> files;
    // The dot after the name keeps a table from taking the files of another whose name merely
    // begins the same way.
    for(const auto &entry : fs::directory_iterator(content / (texts ? "texts" : "tables")))
        if(IsSource(entry, ".csv") && (texts || entry.path().filename().string().starts_with(table.name + ".")))
            files.push_back(entry.path());
    if(const fs::path file = generated / (table.name + ".csv"); fs::exists(file))
        files.push_back(file);
    // Sorting by the stem puts <name>.csv before all its parts, whatever they are called. The
    // order matters: it is the order of the rows, and decides which file of two is named as the
    // first to hold a row.
    std::sort(files.begin(), files.end(), [](const fs::path &a, const fs::path &b) { return a.stem() < b.stem(); });
    return files;
}

static std::string Id(const ConfigTables::Info &table, const void *row)
{
    // The first column of a table is its key, and holds either a whole number or a text.
    const ColumnInfo &key = table.record->columns[0];
    return key.type == CellType::Int ? std::to_string(key.In<int>(row)) : key.In<std::string>(row);
}

static Bytes Store(const RecordInfo &record, const std::vector<std::shared_ptr<void>> &rows)
{
    const std::string stored = EncryptUtils::AESEncrypt(StoredTable::Write(record, rows));
    return Bytes(stored.begin(), stored.end());
}

// The calendar's later years, one file each. They have a bundle of their own, which the game does not open before then.
static std::map<std::string, Bytes> PackLaterYears(const fs::path &folder, Findings &findings)
{
    const RecordInfo &record = InfoOf<ActivityOpenInfo>();
    std::map<std::string, Bytes> packed;
    for(const auto &entry : fs::directory_iterator(folder))
    {
        Bytes text;
        ReadFile(entry.path(), text);
        // For ActivityOpenInfo.2031.csv the stem is "ActivityOpenInfo.2031", its extension
        // ".2031", and the year "2031". The name must have this middle part.
        const std::string year = entry.path().stem().extension().string().substr(1); // of ActivityOpenInfo.<year>.csv
        const auto rows = Csv::Read(entry.path().filename(), {reinterpret_cast<const char *>(text.data()), text.size()}, record, findings);
        packed["Calendar/ActivityOpenInfo" + year] = Store(record, rows);
    }
    return packed;
}

static bool WriteBundle(const fs::path &file, const std::map<std::string, Bytes> &files)
{
    const Bytes bundle = Bundle::Pack(files);
    return WriteFile(file, bundle.data(), bundle.size());
}

int main(int, char **arguments)
{
    const fs::path content = arguments[1], target = arguments[2], generated = fs::path(arguments[3]) / "tables";
    Findings findings;
    std::map<std::string, Bytes> packed;
    std::set<fs::path> known;

    for(const ConfigTables::Info &table : ConfigTables("").all)
    {
        const auto files = FilesOf(table, content, generated);
        // A variant may be absent; any other table must have at least one file.
        if(files.empty() && !table.variant)
            findings.push_back(table.name + ".csv: missing");
        std::vector<std::shared_ptr<void>> rows;
        std::map<std::string, std::string> filesById;
        for(const fs::path &file : files)
        {
            known.insert(file);
            Bytes text;
            ReadFile(file, text);
            for(auto &row : Csv::Read(file.filename(), {reinterpret_cast<const char *>(text.data()), text.size()}, *table.record, findings))
            {
                const std::string id = Id(table, row.get());
                // try_emplace leaves an id that is already there untouched, so the first file
                // stays on record. The second row is reported and left out, also when both stand
                // in the same file.
                if(const auto [first, isNew] = filesById.try_emplace(id, file.filename().string()); isNew)
                    rows.push_back(std::move(row));
                else
                    findings.push_back(file.filename().string() + ": row " + id + ": already stands in " + first->second +
                                       "; use that row, or give this one a name or number of its own");
            }
        }
        if(files.empty())
            continue;
        // Stays silent once there are findings, since a mistake already reported may be why the
        // rows are absent. The warning is no finding and does not make the program fail.
        if(rows.empty() && findings.empty() && !emptyOnPurpose.contains(table.name)) // a warning: it may be meant
            std::cerr << table.name << ".csv: there are no rows below the header\n";
        packed["Jsons/" + table.file] = Store(*table.record, rows);
    }
    // Without this, a file with a misspelt name would be ignored and its rows would be missing
    // from the game.
    for(const auto &entry : fs::directory_iterator(content / "tables"))
        if(IsSource(entry, ".csv") && !known.contains(entry.path()))
            findings.push_back(entry.path().filename().string() + ": no table of the game has this name");

    const auto laterYears = PackLaterYears(generated / "later", findings);
    for(const std::string &finding : findings)
        std::cerr << finding << '\n';
    // The conditions are tested from left to right: a finding prevents both bundles, and the
    // calendar is written only after the tables succeeded.
    return findings.empty() && WriteBundle(target / "tables.bundle", packed) && WriteBundle(target / "calendar.bundle", laterYears) ? 0 : 1;
}
