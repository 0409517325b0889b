#pragma once

#include "backend/WeekData.hpp"
#include "states/editors/EditorFiles.hpp"

namespace states::editors {

// Base of the week editor's two pages, which edit the same record.
class WeekPage : public EditorFiles {
public:
    static Ref<WeekPage> current(); // null on other screens
    using EditorFiles::openFile;
    void save(const backend::WeekFileData& week) { saveFile({week.data, work().path}); }

    backend::WeekFileData weekFile;

private:
    Work work() override;
    bool accepts(const Record& file) override;
    void take(const Ref<Record>& file, const std::string& name) override;
};

} // namespace states::editors
