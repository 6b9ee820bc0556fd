/*
 * Splits CSV text into rows of cells in one forward pass. The reader consumes a view of the text
 * from the front, while a line counter follows along for error messages. The text is cleaned of
 * carriage returns and checked as UTF-8 beforehand, so the parser deals with "\n" alone.
 */
#include "base/Csv.h"

#include "base/ContentError.h"
#include "base/Files.h"

#include <algorithm>
#include <glib.h>

namespace vistrel::tools {
namespace {

class CsvReader {
public:
    CsvReader(const fs::path& file, std::string_view text) : file(file), rest(text) {}

    std::vector<CsvRow> Rows() {
        std::vector<CsvRow> rows;
        Accept("\uFEFF");
        for (; !rest.empty(); ++line) {
            if (rest.starts_with('#') || rest.starts_with('\n'))
                TakeUntil("\n");
            else
                rows.push_back(Row());
            // An unquoted cell stops only at a comma, a newline or the end, so anything else here
            // must follow a closing quote.
            if (!Accept("\n") && !rest.empty())
                throw ContentError(file, line, "text follows a closing quote; a quote inside a cell is written twice");
        }
        return rows;
    }

private:
    bool Accept(std::string_view text) {
        const bool found = rest.starts_with(text);
        rest.remove_prefix(found ? text.size() : 0);
        return found;
    }

    std::string TakeUntil(std::string_view stops) {
        const std::string taken(rest.substr(0, rest.find_first_of(stops)));
        rest.remove_prefix(taken.size());
        return taken;
    }

    CsvRow Row() {
        CsvRow row{line};
        // A comma always starts another cell, so "a," gives two cells, the second one empty.
        do
            row.cells.push_back(Accept("\"") ? QuotedCell() : TakeUntil(",\n"));
        while (Accept(","));
        return row;
    }

    std::string QuotedCell() {
        std::string cell = TakeUntil("\"");
        // A doubled quote stands for one: "say ""hi""" is read as say "hi".
        while (Accept("\"\""))
            cell += '"' + TakeUntil("\"");
        if (!Accept("\""))
            throw ContentError(file, line, "a quote is never closed");
        // Counted only after the closing quote is found, so an unclosed quote is reported at the
        // line where it opens.
        line += static_cast<int>(std::ranges::count(cell, '\n'));
        return cell;
    }

    // The path and the text are borrowed and must outlive the reader.
    const fs::path& file;
    std::string_view rest;
    int line = 1;
};

} // namespace

std::vector<CsvRow> ReadCsv(const fs::path& file) {
    std::string text = ReadFile(file);
    std::erase(text, '\r');
    // On failure, end points at the first bad byte, and the newlines before it give the line.
    if (const char* end = nullptr; !g_utf8_validate_len(text.data(), text.size(), &end))
        throw ContentError(file, 1 + static_cast<int>(std::count(text.c_str(), end, '\n')), "not UTF-8");
    return CsvReader(file, text).Rows();
}

} // namespace vistrel::tools
