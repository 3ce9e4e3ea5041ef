/*
 * Drives the wizard for a known density against a transmitter that the test controls. Run opens
 * the wizard, plays a script over its pages, and then checks that the low density cutoff, which
 * the wizard holds at 0 meanwhile, has its old value again. Scripts move with Next, Collect and
 * ToResults, while StoreEarlier and Stored fill and read the database, so a run can be judged
 * against a history. Tests in which the cutoff is meant to end up otherwise call WizardTest::Run
 * directly.
 */
#include "catalogue/variables.h"
#include "client/shell/screen/restore.h"
#include "client/shell/screen/screens.h"
#include "client/verification/knowndensity/dialogs.h"
#include "client/verification/wizard/details.h"
#include "client/views/monitoring/processvars.h"
#include "tests/client/verification/wizardtest.h"
#include <stdexcept>

namespace {
using testing::HasSubstr;
using D = DefinitionDialog;
using R = RunDialog;
using namespace DensityResultsDialog;
constexpr std::string_view kCutoff = "sfp40149_LowDensityCutoff";
// So many digits show whether the cutoff came back exactly; a detour through rounded text or
// another unit would change it.
constexpr float kOddCutoff = 0.123456789f;

class KnownDensity : public WizardTest {
protected:
    void Prepare() override {
        transmitter->Tell("fluid water");
        transmitter->Set(kCutoff, kOddCutoff);
    }
    void Run(const std::function<void()>& script) {
        WizardTest::Run(ID_METER_VERIFICATION, script);
        EXPECT_EQ(transmitter->Number(kCutoff), kOddCutoff);
    }
    // Takes thirty samples by moving the clock on 4000 at a time and waiting for the progress bar
    // to follow. The hook runs before the clock moves, so it can set what the coming sample will
    // read.
    void Collect(const std::function<void(int sample)>& before = [](int) {}) {
        const auto count = [&] { return Page().w.Item<CProgressCtrl>(R::Samples)->GetPos(); };
        Page().click(R::StartStop);
        for (int sample = 1; sample <= 30; ++sample) {
            before(sample);
            AdvanceClock(4000);
            // A message also ends the wait, so that a collection the wizard has stopped fails at
            // once. The count is therefore compared again on the next line, and the exception ends
            // the script instead of trying the remaining samples.
            const bool isTaken = Wait([&] { return count() >= sample || !TakeMessages().empty(); });
            if (!isTaken || count() < sample) throw std::runtime_error("no sample " + std::to_string(sample));
        }
        // The message comes only after one more step beyond the thirtieth sample.
        AdvanceClock(4000);
        EXPECT_THAT(Told(), HasSubstr(L"Data collection is complete"));
    }
    // Leads from the first page to the fourth, with the collection on the third.
    void ToResults() { Next(), Next(), Collect(), Next(); }
    /// In the meter's own folder, as a killed program does.
    std::filesystem::path LeaveDraft() const {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(registry.folder() / "Corvane"))
            if (entry.path().filename() == "Report.html") {
                // Two levels up from Report.html is the folder that holds the finished reports, so
                // the draft becomes their neighbour.
                const auto draft = entry.path().parent_path().parent_path() / "20260101-080000.incomplete-report";
                create_directory(draft);
                copy(entry.path(), draft / "Report.html");
                return draft;
            }
        return {};
    }
    /// Folders with all that belongs to a report.
    int CountReports() const {
        int count = 0;
        // A finished report is a folder with Report.html and exactly four entries. A draft that
        // holds the page alone isn't counted.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(registry.folder() / "Corvane"))
            count += entry.is_directory() && exists(entry.path() / "Report.html") &&
                     std::distance(std::filesystem::directory_iterator(entry.path()), {}) == 4;
        return count;
    }
    static std::vector<KnownDensityTest> Stored(const CString& fluid = L"Water") {
        std::vector<KnownDensityTest> tests;
        Database().GetTestResultsKD(fluid, kSensor, tests);
        return tests;
    }
    /// Earlier tests of a meter that was calibrated otherwise, and read so many kg/m3 too much.
    static void StoreEarlier(std::initializer_list<float> errors) {
        for (KnownDensityTest test; float error : errors) {
            // The number of tests already stored gives the year, 2000, then 2001 and so on, so the
            // dates rise in the order of the errors and a second call would carry on from there.
            test.dtsTestDate = {WORD(2000 + Stored().size()), 1, 1, 0, 0, 0};
            test.txtTestFluid = L"Water", test.txtSensorSerial = kSensor, test.txtCompany = L"Earlier & Co";
            test.density = {998 + error, 92}, test.dfpExpectedDensity = 998, test.dfpUncertaintyLimit = 0.3f;
            Database().AddTestInfoKD(test, SpcReference::Keep, false);
        }
    }
};

// The name becomes part of the test's name, where GoogleTest takes only letters, digits and
// underscores and no duplicates, and part of the names of its pictures and reports.
struct Meter {
    const char* name;
    int type;
    Technician::Line line;
};
class KnownDensityOf : public KnownDensity, public testing::WithParamInterface<Meter> {};
INSTANTIATE_TEST_SUITE_P(, KnownDensityOf,
                         testing::Values(Meter{"Modbus", DeviceType::Kavikc, Technician::ModbusRtu},
                                         Meter{"Hart", DeviceType::Kavikc, Technician::HartRs485},
                                         Meter{"CalderNOC", DeviceType::CalderNOC, Technician::ModbusRtu},
                                         Meter{"TarnModbus", DeviceType::Tarn, Technician::ModbusRtu},
                                         Meter{"TarnHart", DeviceType::Tarn, Technician::HartRs485},
                                         Meter{"Wend", DeviceType::Wend, Technician::HartRs485},
                                         Meter{"Sorn", DeviceType::Sorn, Technician::HartRs485}),
                         [](const auto& test) { return test.param.name; });

TEST_P(KnownDensityOf, AirIsMeasuredStoredAndViewedAgain) {
    // A fatal failure inside ConnectTo would leave only that method. The macro ends the test too,
    // before the script runs without a connection.
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = GetParam().type}, GetParam().line));
    transmitter->Tell("fluid air");
    // Taken after the fluid has been changed, so that the comparison at the end shows only what
    // the wizard left behind.
    const Snapshot before = transmitter->snapshot();
    const std::string name = std::string("density-") + GetParam().name;
    std::string report;
    Run([&] {
        EXPECT_FALSE(Page().enabled(MeterDialog::ViewResults));
        Sheet().shot((name + "-1").c_str());
        Next();
        // The three texts are Water, 0.99816 and 0.3, joined without spaces.
        EXPECT_EQ(Page().text(D::TestFluid) + Page().text(D::Expected) + Page().text(D::Limit), L"Water0.998160.3");
        Page().pick(D::TestFluid, L"Air");
        Page().type(D::TestNote, L"<b>Jörg's");
        Sheet().shot((name + "-2").c_str());
        Next();
        // Air is expected at 0.0012 g/cm3. 0.005 more makes 0.00620, and 0.005 less would be
        // negative, so the lower limit is 0.
        EXPECT_EQ(Page().text(R::LowerLimit) + L" " + Page().text(R::UpperLimit), L"0.00000 0.00620");
        EXPECT_TRUE(Page().enabled(R::ConfigurationText)) << "a result isn't grey with its Details";
        EXPECT_FALSE(Sheet().enabled(ID_WIZNEXT));
        Collect();
        Sheet().shot((name + "-3").c_str());
        Next(), Next();
        EXPECT_EQ(Cell(11, 26) + Cell(11, 34), L"0.00120  g/cm3PASS");
        report = PrintAndSave(name);
        // The note was typed as markup and has to arrive escaped, or a browser would take it for a
        // tag.
        EXPECT_THAT(report, HasSubstr("<td>&lt;b&gt;Jörg&#39;s</td>"));
        for (int saved = 0; saved < 2; ++saved) {
            ExpectFile(kProposedFile);
            Page().click(ReportDialog::Save);
        }
        EXPECT_EQ(CountReports(), 2) << "the second one isn't lost in the first one's folder";
        // The next save clears away an abandoned draft, but only that: the file beside it has a
        // similar ending, belongs to something else and must stay.
        const auto draft = LeaveDraft();
        const auto configuration = draft.parent_path() / "Tank 1.incomplete";
        std::ofstream(configuration) << "what the transmitter told until the line broke";
        ExpectFile(kProposedFile);
        Page().click(ReportDialog::Save);
        EXPECT_FALSE(exists(draft));
        EXPECT_TRUE(exists(configuration));
        // Saving a report doesn't store the test; that is left to Finish.
        EXPECT_TRUE(Stored(L"Air").empty());
        Sheet().click(ID_WIZFINISH);
    });
    // The cutoff went to 0 and back in between, so nothing differs in the end.
    EXPECT_TRUE(transmitter->ChangesSince(before).empty());
    ASSERT_EQ(Stored(L"Air").size(), 1u);
    EXPECT_EQ(Stored(L"Air")[0].dfpK2, 14286);
    EXPECT_EQ(Stored(L"Air")[0].dfpMassFlowDamping, 0.8f);

    Run([&] {
        ExpectDialog([](CWnd& dialog) {
            Screen{dialog}.pick(CFcfvTestFluidDlg::Fluids, L"Air");
            Screen{dialog}.click(IDOK);
        });
        Page().click(MeterDialog::ViewResults);
        Next();
        // The report made from the database has to equal the one made right after the measurement,
        // so any value that storing loses or rounds visibly would show here.
        EXPECT_EQ(PrintAndSave(name + "-again"), report);
        Sheet().click(ID_WIZFINISH);
    });
    // Finish on a test that was only viewed must not store it a second time.
    EXPECT_EQ(Stored(L"Air").size(), 1u);
}

TEST_F(KnownDensity, ADriftedMeterFailsAndAFailedStorePurgesNothing) {
    StoreEarlier({0.5, 1.5, -0.5});
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    // This is 6 kg/m3 too much. The earlier errors average 0.5, so the test lies 5.5 from the
    // reference, beyond the limit of 5, and far beyond three of their standard deviations of 1.
    transmitter->Hold(Variable::Density, 0.998162 + 0.006);
    Run([&] {
        Next();
        EXPECT_EQ(Page().text(D::Company), L"Earlier & Co");
        Next();
        // The light is bad because the stored tests carry another configuration, without the K1
        // that the meter tells now.
        EXPECT_EQ(Light(R::ConfigurationLight), LightBad);
        ExpectDialog([](CWnd& dialog) {
            EXPECT_THAT(dialog.GetDlgItemText(CFcfvDetailsMsg::Message),
                        HasSubstr(L"-K1  (Current test value is: 12500"));
            Screen{dialog}.shot("density-details");
            Screen{dialog}.click(IDOK);
        });
        Page().click(R::ConfigurationDetails);
        Collect();
        ExpectDialog([](CWnd& dialog) {
            EXPECT_EQ(dialog.Item<CChartCtrl>(CFcfvProcVarsGraphDlg::Graph)->GetChart()->series[2].points.size(), 30u);
            Screen{dialog}.shot("density-variables");
            Screen{dialog}.click(IDOK);
        });
        Page().click(R::ViewGraph);
        Next();
        EXPECT_EQ(Light(SpecLight), LightBad);
        ExpectDialog([](CWnd& dialog) {
            EXPECT_EQ(dialog.Item<CPicture>(CFcfvDetailsSpcTest::kLights[0])->GetPicture(), LightWarning);
            Screen{dialog}.shot("density-rules");
            Screen{dialog}.click(IDOK);
        });
        Page().click(SpcDetails);
        Sheet().shot("density-4");
        Next();
        EXPECT_EQ(Cell(7, 34) + Cell(11, 34) + Cell(11, 35), L"YesFAILCAUTION");
        Sheet().shot("density-5");
        EXPECT_EQ(PrintAndSave("density-failed"), PrintAndSave("density-failed")) << "the second in place of the first";
        ExpectFile(L"/nowhere/report");
        Page().click(ReportDialog::Save);
        EXPECT_EQ(Told(), L"Unable to save the reports.|");

        const std::filesystem::path file = UserDataSourceFile(L"ZURCalVerifyDB"), copy = file.string() + "2";
        CDatabase other;
        other.OpenFile(file);
        // The trigger makes inserts fail from a second connection while the wizard runs. The user
        // has already agreed to the purge by then, so this shows that the three earlier tests
        // survive when the new one can't be stored.
        other.ExecuteSQL(L"CREATE TRIGGER full BEFORE INSERT ON tblTestInfo_KD BEGIN SELECT RAISE(FAIL, 'full'); END");
        AnswerMessages({IDYES});
        Sheet().click(ID_WIZFINISH);
        EXPECT_THAT(Told(), HasSubstr(L"purge older test results from the database?|The test could not be saved in the "
                                      L"database. Earlier results are unchanged.\n" +
                                      FromUtf8(file.string())));
        EXPECT_EQ(Stored().size(), 3u);
        other.ExecuteSQL(L"DROP TRIGGER full");
        std::filesystem::copy(file, copy);
        // Renaming puts another file under the same path. A connection kept open since before
        // would go on with the replaced file, and Stored would not find the test.
        std::filesystem::rename(copy, file);  // as a program does that keeps folders alike
        AnswerMessages({IDYES});
        Sheet().click(ID_WIZFINISH);
        EXPECT_THAT(TakeMessages(), testing::ElementsAre(HasSubstr(L"purge")));
    });
    // The purge leaves the new test alone. With no earlier one to compare with, it is a reference
    // and its configuration counts as unchanged.
    ASSERT_EQ(Stored().size(), 1u);
    EXPECT_TRUE(Stored()[0].bSPCRef && !Stored()[0].bConfigChanged);
}

TEST_F(KnownDensity, CancelOnAnyPageRestoresTheCutoffAndStoresNothing) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    // Each round goes one page further before it cancels. Page 3 is left through a complete
    // collection, but when it is the last page the collection is only started.
    for (int last = 1; last <= 5; ++last)
        Run([&] {
            for (; PageNumber() < last; Next())
                if (PageNumber() == 3) Collect();
            EXPECT_EQ(transmitter->Number(kCutoff), 0);
            if (last == 3) Page().click(R::StartStop);
            if (last >= 3) {
                // From page 3 on there are samples to lose, so Cancel asks first. No keeps the
                // wizard open, and the second click, after this block, gets the Yes.
                AnswerMessages({IDNO, IDYES});
                Sheet().click(IDCANCEL);
                EXPECT_THAT(Told(), HasSubstr(L"will be discarded"));
            }
            Sheet().click(IDCANCEL);
            // The comparison counts as 0 or 1. Told has already taken the first question, so from
            // page 3 on just the second one is left.
            EXPECT_EQ(TakeMessages().size(), last >= 3);
        });
    EXPECT_TRUE(Stored().empty());
}

TEST_F(KnownDensity, SamplesAreDroppedOnlyAfterAYes) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, HartRs485));
    Run([&] {
        Next(), Next();
        Page().click(R::StartStop);
        AnswerMessages({IDNO});
        Sheet().click(ID_WIZBACK);
        // No keeps the page and leaves the collection running, so the next click on the same
        // button stops it.
        EXPECT_EQ(PageNumber(), 3);
        Page().click(R::StartStop);
        TakeMessages();
        Collect();
        AnswerMessages({IDNO});
        Page().click(R::StartStop);
        // After a complete collection the button would start a new one. No keeps the samples, and
        // with them the way to the next page.
        EXPECT_TRUE(Sheet().enabled(ID_WIZNEXT));
        EXPECT_THAT(Told(), HasSubstr(L"will be discarded"));
        // Each round changes the fluid after the samples were taken, so the wizard asks whether
        // they still apply. Yes keeps them and Next stays enabled; No drops them and the
        // collection has to be repeated.
        for (const int answer : {IDYES, IDNO}) {
            Sheet().click(ID_WIZBACK);
            Page().pick(D::TestFluid, answer == IDYES ? L"Air" : L"Water");
            AnswerMessages({answer});
            Next();
            EXPECT_THAT(Told(), HasSubstr(L"Did the sensor hold"));
            EXPECT_EQ(Sheet().enabled(ID_WIZNEXT), answer == IDYES);
        }
        Sheet().click(IDCANCEL);
    });
}

TEST_F(KnownDensity, ACutoffThatSomebodyElseSetsMeanwhileStays) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    const auto run = [&](bool returns) {
        // The Run of this class would expect the old cutoff afterwards, but here the value set by
        // somebody else has to stay.
        WizardTest::Run(ID_METER_VERIFICATION, [&] {
            Next();
            transmitter->Set(kCutoff, 0.25);
            // Going back to the first page makes the wizard set 0 again and take 0.25 as the value
            // to restore, so there is nothing to tell. Without that it finds 0.25 where it had
            // left 0, doesn't touch it and tells the user the old value.
            if (returns) Sheet().click(ID_WIZBACK);
            EXPECT_EQ(transmitter->Number(kCutoff), returns ? 0 : 0.25);
            Sheet().click(IDCANCEL);
        });
        EXPECT_EQ(transmitter->Number(kCutoff), 0.25);
    };
    run(false);
    EXPECT_THAT(Told(),
                HasSubstr(L"cutoff to 0.25 g/cm3 during the verification. It stays so; before, it was 0.12345679"));
    transmitter->Set(kCutoff, kOddCutoff);
    run(true);
    EXPECT_TRUE(TakeMessages().empty());

    transmitter->Set(kCutoff, kOddCutoff);
    WizardTest::Run(ID_METER_VERIFICATION, [&] {
        transmitter->Tell("meanwhile wnc40040_DensityUnitCode 92 sfp40149_LowDensityCutoff");
        Sheet().click(IDCANCEL);
    });
    // The same density has to go back, not the same number: 0.12345679 g/cm3 is 123.45679 kg/m3.
    // The bare number would be a thousandth of it.
    EXPECT_FLOAT_EQ(transmitter->Number(kCutoff), 1000 * kOddCutoff) << "in kg/m3 now";
}

class KnownDensityOver : public KnownDensity, public testing::WithParamInterface<Technician::Line> {};
INSTANTIATE_TEST_SUITE_P(, KnownDensityOver, testing::Values(Technician::ModbusRtu, Technician::HartRs485));

TEST_P(KnownDensityOver, ALostLineStopsTheCollectionAndTheUserLearnsTheCutoff) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, GetParam()));
    WizardTest::Run(ID_METER_VERIFICATION, [&] {
        Next(), Next();
        Page().click(R::StartStop);
        transmitter->Unplug();
        std::vector<CString> told;
        // Every poll moves the clock on, as no sample falls due otherwise. The messages are kept
        // in told because TakeMessages hands them over only once.
        EXPECT_TRUE(Wait([&] { return AdvanceClock(4000), !(told = TakeMessages()).empty(); }));
        EXPECT_THAT(told, testing::ElementsAre(HasSubstr(L"no valid density")));
        EXPECT_FALSE(Sheet().enabled(ID_WIZNEXT));
        // Going back and forth makes the wizard read the transmitter again, which fails while the
        // line is unplugged.
        Sheet().click(ID_WIZBACK);
        Sheet().click(ID_WIZNEXT);
        EXPECT_THAT(Told(), HasSubstr(L"data could not be read"));
        // A short delay brings up the notice about the restoring soon. Cancelling it gives up, so
        // the message afterwards has to name the value to be set by hand.
        restoreNoticeMs = 100;
        ExpectDialog([](CWnd& notice) { Screen{notice}.click(IDCANCEL); });  // the user gives up
        Sheet().click(IDCANCEL);
    });
    EXPECT_THAT(Told(), HasSubstr(L"Set it back to 0.12345679 "));
}

TEST_F(KnownDensity, OverHartTheFirstPageReadsNothingTwiceBetweenTwoWrites) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, HartRs485));
    // Open views may send requests of their own and connecting has sent some already; neither may
    // count as a repetition by the wizard.
    CloseAllViews();
    transmitter->ForgetRequests();
    Run([&] {
        EXPECT_THAT(GetRepeated(), testing::IsSubsetOf({131, 230}))
            << "the cutoff, right before it is written, and the options by the status bar";
        Sheet().click(IDCANCEL);
    });
}

TEST_P(KnownDensityOver, EachSampleIsAMeasurementOfItsOwn) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, GetParam()));
    Run([&] {
        Next(), Next();
        Collect([&](int sample) {
            // Sample n reads 0.9 + n * 0.001, so a value used twice or left out would move the
            // mean. Over HART the tenth also meets a silence of four requests, which may delay it
            // but not lose it.
            transmitter->Hold(Variable::Density, 0.9 + sample * 0.001);
            if (sample == 10 && GetParam() == HartRs485)
                transmitter->Misbehave({.kind = Misbehaviour::Silence, .times = 4});
        });
        Next(), Next();
        Sheet().click(ID_WIZFINISH);
    });
    // The mean of 1 to 30 is 15.5, which makes 0.9155.
    EXPECT_NEAR(Stored().at(0).density.value, 0.9 + 15.5 * 0.001, 1e-5);
}

TEST_P(KnownDensityOver, TheCutoffGoesBackAsSoonAsASilentTransmitterAnswers) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, GetParam()));
    Run([&] {
        transmitter->Misbehave({.kind = Misbehaviour::Silence});
        restoreNoticeMs = 100;
        // The script presses no button in the notice. It lets the transmitter answer again and
        // waits for the cutoff to return while the notice is still open.
        ExpectDialog([&](CWnd&) {
            const auto isFlowGone = [&] { return See().text(ProcessVarsDialog::MassFlow).empty(); };
            EXPECT_TRUE(!View() || Wait(isFlowGone, 15)) << "below the wizard an old value looks live";
            transmitter->Behave();
            EXPECT_TRUE(Wait([&] { return transmitter->Number(kCutoff) == kOddCutoff; }));
        });
        Sheet().click(IDCANCEL);
    });
    // Once the cutoff is back there is nothing for the user to do, so no message may follow.
    EXPECT_TRUE(TakeMessages().empty());
}

TEST_P(KnownDensityOver, DensitiesKeepTheirMeaningUnderAnotherUnit) {
    constexpr const char* kUnit = "wnc40040_DensityUnitCode";
    constexpr int kGramsPerCm3 = 91, kKgPerM3 = 92, kDegreesApi = 104;
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, GetParam()));
    Run([&] {
        Next();
        transmitter->Set(kUnit, kKgPerM3);
        // The expected density follows the unit while the page is open: 0.9981618 g/cm3 becomes
        // 998.1618 kg/m3.
        EXPECT_TRUE(Wait([&] { return Page().text(D::Expected) + Page().text(D::ExpectedUnit) == L"998.16180kg/m3"; }));
        Page().type(D::TestFluid, L"Oil");
        EXPECT_EQ(Page().text(D::Expected), L"") << "water's isn't expected of it";
        Page().type(D::Expected, L"800");
        Next();
        Page().click(R::StartStop);
        // The samples of one collection must share a unit, so the change stops it. The 800 typed
        // in kg/m3 is converted to 0.8 and not taken over as a number.
        transmitter->Set(kUnit, kGramsPerCm3);
        EXPECT_THAT(Told(), HasSubstr(L"a unit has changed"));
        EXPECT_EQ(Page().text(R::Expected) + Page().text(R::ExpectedUnit), L"0.80000g/cm3");
        Sheet().click(IDCANCEL);
    });
    transmitter->Set(kUnit, kDegreesApi);
    Run([&] {
        // 0 degrees API is about 1.076 g/cm3, denser than water. Written as the cutoff, the number
        // 0 would not switch it off here but put it above the fluids to be measured, so the wizard
        // must leave it alone.
        EXPECT_EQ(transmitter->Number(kCutoff), kOddCutoff) << "0 degrees are nearly water";
        Sheet().click(IDCANCEL);
    });
}

TEST_F(KnownDensity, TheCutoffIsRestoredAlthoughTheTransmitterWasBusy) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, HartRs485));
    Run([&] {
        // The first two writes are answered as busy, so the restoring has to try again; Run checks
        // that it got through.
        transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 2, .writes = true});
        Sheet().click(IDCANCEL);
    });
}

TEST_F(KnownDensity, ATransmitterThatStoresTheCutoffIsWaitedFor) {
    // This transmitter needs time to store a value. With the pauses scaled down to nothing,
    // repeated tries could be over before it is done.
    SetPauseScale(1);
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.orders = {"storing 0.5"}}, ModbusRtu));
    Run([&] {
        Next(), Next();
        Sheet().click(IDCANCEL);
    });
}

TEST_F(KnownDensity, TheCutoffIsNotRestoredIntoAnotherTransmitter) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.link = registry.folder() / "line"}, ModbusRtu));
    WizardTest::Run(ID_METER_VERIFICATION, [&] {
        // Another device now answers on the same line. The cutoff belongs to the former one, so
        // the wizard has to tell the value instead of writing it.
        Exchange({.tag = "FT-202", .deviceId = 7});
        OutlastTrust();
        Sheet().click(IDCANCEL);
    });
    EXPECT_THAT(Told(), HasSubstr(L"Set it back to 0.12345679 "));
    // The 0 went to the former transmitter; this one must not have received a single write.
    EXPECT_TRUE(transmitter->writes().empty());
}

TEST_F(KnownDensity, ACutoffThatCannotBeReadOrWrittenIsLeftAlone) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    for (bool unreadable : {true, false}) {
        // In the first round reading the cutoff is refused, in the second only writing. Without
        // the old value the wizard couldn't restore anything, so in the first round it must not
        // even try to write the 0.
        transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .writes = !unreadable, .address = 40149});
        transmitter->ForgetRequests();
        Run([&] {
            Next();
            EXPECT_THAT(Told(), HasSubstr(L"could not be set to 0"));
            transmitter->Behave();
            Sheet().click(IDCANCEL);
        });
        EXPECT_EQ(transmitter->writes().size(), unreadable ? 0u : 2u) << "the 0, on opening and at Next";
    }
}

TEST_F(KnownDensity, ADensityOf0IsNoMeasurementOfAir) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    Run([&] {
        Next();
        Page().pick(D::TestFluid, L"Air");
        Next();
        // The limits for air begin at 0, so a density of 0 would pass if it were taken for a
        // measurement.
        transmitter->Hold(Variable::Density, 0);  // as while it starts
        Page().click(R::StartStop);
        AdvanceClock(4000);
        EXPECT_THAT(Told(), HasSubstr(L"no valid density"));
        Sheet().click(IDCANCEL);
    });
}

TEST_F(KnownDensity, ACutoffThatTheTransmitterDoesNotTellIsNotTakenFor0) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.revision = 29}, HartRs485));
    Run([&] {
        Next();
        EXPECT_THAT(Told(), HasSubstr(L"could not be set to 0"));
        Page().pick(D::TestFluid, L"Air");
        transmitter->Hold(Variable::Density, 0);
        Next();
        Page().click(R::StartStop);
        AdvanceClock(4000);
        // Densities below the cutoff are reported as 0. As long as the cutoff isn't known to be
        // off, a 0 says nothing about the fluid, so the collection must not take even one sample.
        EXPECT_THAT(Told(), HasSubstr(L"could not be set to 0")) << "air would pass";
        EXPECT_EQ(Page().w.Item<CProgressCtrl>(R::Samples)->GetPos(), 0);
        Sheet().click(IDCANCEL);
    });
}

TEST_F(KnownDensity, WhatWasRefusedOnOpeningIsTriedAgainAtNext) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    constexpr int kK1Register = 40159, kCutoffRegister = 40149;
    for (int address : {kK1Register, kCutoffRegister}) {
        transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .address = address});
        Run([&] {
            // The refusal lasts only while the wizard opens. From here on the transmitter answers,
            // so moving through the pages can make up for what was missed.
            transmitter->Behave();
            ToResults(), Next();
            EXPECT_EQ(transmitter->Number(kCutoff), 0);
            Sheet().click(ID_WIZFINISH);
        });
        // Had K1 not been asked for again, the stored test would lack it.
        EXPECT_EQ(Stored().at(0).dfpK1, 12500);
    }
}

TEST_F(KnownDensity, TypedNumbersAreReadInTheUsersFormatOrRefused) {
    SetUserLocale(Locale::German());
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    Run([&] {
        Next();
        EXPECT_FALSE(Page().enabled(D::ExpectedUnit));
        Page().type(D::TestFluid, L"Öl");
        EXPECT_TRUE(Page().enabled(D::ExpectedUnit));
        // In the German format the decimal sign is a comma. The point has to be refused, since
        // dropping it as a separator of thousands would turn 0.83 into 83.
        Page().type(D::Expected, L"0.83");
        Sheet().click(ID_WIZNEXT);
        EXPECT_THAT(Told(), HasSubstr(L"decimal sign"));
        Page().click(D::LastAsReference);
        // Each round has one fault and so brings exactly one message: text after the number, no
        // number at all, and a count of 21, one more than the 20 that is accepted below.
        for (const auto& [density, n] : {std::pair(L"0,8 g", L"3"), {L"", L"3"}, {L"0,8", L"21"}}) {
            Page().type(D::Expected, density);
            Page().type(D::ReferenceCount, n);
            Sheet().click(ID_WIZNEXT);
            EXPECT_EQ(TakeMessages().size(), 1u);
        }
        Page().type(D::ReferenceCount, L"20");
        Next(), Collect(), Next(), Next();
        // This is the upper limit, 0.8 + 0.005, with the comma of the user's format.
        EXPECT_EQ(Cell(7, 30), L"0,80500  g/cm3");
        Sheet().click(ID_WIZFINISH);
    });
    ASSERT_EQ(Stored(L"Öl").size(), 1u);
    const KnownDensityTest test = Stored(L"Öl")[0];
    EXPECT_EQ(std::tie(test.dfpExpectedDensity, test.dfpUncertaintyLimit, test.dfpD2, test.nlSPCRefNumRecs),
              std::tuple(0.8f, 0.3f, 0.9982f, 20));
}

TEST_F(KnownDensity, AFluidHasOneHistoryHoweverItIsTyped) {
    StoreEarlier({0});
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    transmitter->Hold(Variable::Density, 0.998162 + 0.006);
    Run([&] {
        Next();
        // Lower case and a trailing space must still lead to the stored Water. Its test had an
        // error of 0, so this one lies 6 kg/m3 from the reference and fails; under a new name it
        // would be its own reference and lie 0 away.
        Page().type(D::TestFluid, L"water ");
        Next(), Collect(), Next();
        EXPECT_EQ(Light(SpecLight), LightBad) << "a first test would pass";
        AnswerMessages({IDYES});
        Sheet().click(IDCANCEL);
        Told();
    });
}

TEST_F(KnownDensity, ViewingWithoutAFluidShowsNothingAndATestCanFollow) {
    StoreEarlier({0});
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, ModbusRtu));
    Run([&] {
        // Closing the choice of fluid picks none, so the result pages have no test to show and
        // nothing to print or save.
        ExpectDialog([](CWnd& dialog) { Screen{dialog}.close(); });
        Page().click(MeterDialog::ViewResults);
        EXPECT_EQ(Page().text(SpcText), L"UNKNOWN");
        Next();
        EXPECT_FALSE(Page().enabled(ReportDialog::Print) || Page().enabled(ReportDialog::Save));
        Sheet().click(ID_WIZBACK);
        Sheet().click(ID_WIZBACK);
        EXPECT_EQ(PageNumber(), 1);
        // The empty view must leave nothing behind that hinders a test started from the first
        // page.
        ToResults();
        // The graph has the stored test and the new one, although the new one is stored only at
        // Finish.
        EXPECT_EQ(Graph(DensityResultsDialog::Graph).series[0].points.size(), 2u);
        Next();
        // No to the purge still stores the new test and keeps the earlier one, which makes two.
        AnswerMessages({IDNO});
        Sheet().click(ID_WIZFINISH);
        EXPECT_THAT(Told(), HasSubstr(L"purge"));
    });
    EXPECT_EQ(Stored().size(), 2u);
}
}  // namespace
