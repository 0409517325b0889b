/*
 * Provides the main function of the test program and a listener that sends the output of each test
 * into a temporary file. When a test ends, the real outputs come back, and the kept text is
 * printed if the test failed. The define must come before doctest is included, and in one source
 * file only.
 */
#define DOCTEST_CONFIG_IMPLEMENT_WITH_MAIN
#include "Statics.hpp"

#include <doctest/doctest.h>

#include <cstdio>
#include <iostream>
#include <unistd.h>

// What the software renderer still holds at the end isn't ours.
extern "C" const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libLLVM\n"; }
// Weak, so the program also links without a sanitizer. The address is then null, which the
// constructor checks.
extern "C" [[gnu::weak]] void __sanitizer_set_death_callback(void (*callback)());

namespace {
// Lets no test feel which others ran before it. Keeps what the game logs, and shows it for the tests that fail.
class Log : public doctest::IReporter {
public:
    explicit Log(const doctest::ContextOptions&) {
        // When a sanitizer ends the program, test_case_end never comes, so the log is shown from
        // here. The callback is a plain function pointer, hence the static members.
        if (__sanitizer_set_death_callback) __sanitizer_set_death_callback([] { end(true); });
    }

    void test_case_start(const doctest::TestCaseData& test) override {
        flush();
        name = test.m_name;
        ftruncate(kept, 0);
        // Truncating doesn't move the position, and new output would begin after a gap of zero
        // bytes.
        lseek(kept, 0, SEEK_SET);
        dup2(kept, STDOUT_FILENO);
        dup2(kept, STDERR_FILENO);
        // Comes after the redirection, so anything printed here lands in the log.
        resetStatics();
    }
    void test_case_end(const doctest::CurrentTestCaseStats& result) override { end(result.failure_flags != 0); }

    // The interface leaves these pure virtual, so they need bodies even when empty.
    void report_query(const doctest::QueryData&) override {}
    void test_run_start() override {}
    void test_run_end(const doctest::TestRunStats&) override {}
    void test_case_reenter(const doctest::TestCaseData&) override {}
    void test_case_exception(const doctest::TestCaseException&) override {}
    void subcase_start(const doctest::SubcaseSignature&) override {}
    void subcase_end() override {}
    void log_assert(const doctest::AssertData&) override {}
    void log_message(const doctest::MessageData&) override {}
    void test_case_skipped(const doctest::TestCaseData&) override {}

private:
    // dup2 changes only the descriptors. Text still in a buffer would come out at the wrong place.
    static void flush() {
        std::cout << std::flush;
        std::fflush(stdout);
    }
    static void end(bool failed) {
        // Without a running test, the outputs are already the real ones.
        if (!name) return;
        flush();
        dup2(shown, STDOUT_FILENO);
        dup2(errors, STDERR_FILENO);
        if (failed) {
            std::printf("\n--- %s ---\n", name);
            char text[4096];
            lseek(kept, 0, SEEK_SET);
            while (const auto length = read(kept, text, sizeof text)) std::fwrite(text, 1, size_t(length), stdout);
            // After a sanitizer's callback the program may end without flushing.
            std::fflush(stdout);
        }
        name = nullptr;
    }

    static inline const char* name = nullptr; // of the test that runs
    // Copied before main runs, while the descriptors still lead to the real outputs.
    static inline const int shown = dup(STDOUT_FILENO), errors = dup(STDERR_FILENO), kept = fileno(std::tmpfile());
};
} // namespace
REGISTER_LISTENER("log", 1, Log);
