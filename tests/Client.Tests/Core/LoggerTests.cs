/*
 * Checks what TWLogger and LogFile write, by reading the log and the reports back from disk. The
 * order of calls matters: what is logged before InitReporting or Init fares differently from what
 * follows. Lines in the log start with 24 characters of prefix, which the tests cut off before
 * comparing.
 */
namespace Duzu.Tests;

public sealed class LoggerTests : ClientWorld
{
    [Fact]
    public void What_was_asked_of_the_reporter_before_its_start_follows_in_order()
    {
        // Ids and keys set before the start are kept and applied in order, so p1 replaces early.
        // Lines and exceptions of that time stay out of the reports.
        TWLogger.SetUserId("early");
        TWLogger.SetUserId("p1");
        TWLogger.SetCustomKey("level", "3");
        TWLogger.Log("lost to reports");
        TWLogger.LogException(new InvalidOperationException("too early"));
        TWLogger.InitReporting();
        TWLogger.Log("before the crash");
        // Stops plain lines from reaching the reports, but not exceptions: boom must still arrive.
        TWLogger.SetCrashLogsEnabled(false);
        TWLogger.Log("not sent");
        TWLogger.LogException(new InvalidOperationException("boom"));
        TWLogger.LogException("as text");
        TWLogger.LogAnalyticsEvent("spend", "amount", 7);
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Declined;
        TWLogger.LogAnalyticsEvent("unasked");

        var reports = ReadLog("reports.log");
        Assert.Contains("user p1, level 3, logs_enabled false", reports);
        Assert.Contains("boom", reports);
        Assert.Contains("as text", reports);
        Assert.Contains("before the crash", reports);
        Assert.Contains("EVENT spend amount 7", reports);
        Assert.DoesNotContain("unasked", reports);
        Assert.DoesNotContain("too early", reports);
        Assert.DoesNotContain("lost to reports", reports);
        Assert.DoesNotContain("not sent", reports);
        Assert.Contains("too early", ReadLog("client.log"));
    }

    [Fact]
    public void Only_lines_of_the_level_are_written()
    {
        TWLogger.error("Early", "before Init");
        // Level 2 lets warnings through and drops info. A null message leaves no line at all.
        TWLogger.Init(2);
        TWLogger.info("Web", "quiet");
        TWLogger.warn("Web", "loud");
        TWLogger.warn("Web", null);
        TWLogger.Log("sent");

        var lines = ReadLog("client.log").Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(l => l[24..]);
        Assert.Equal(["[WARN]: [TWSDK/Web]: loud", "sent"], lines);
    }

    [Fact]
    public void A_full_log_is_begun_afresh_and_kept_once()
    {
        var log = new LogFile("small.log", 100);
        // With its prefix a line has at least 64 characters, so five make over 300. A length of
        // 200 or less proves a fresh start.
        for (var i = 0; i < 5; i++) log.Write(new string('x', 40));
        log.Close();
        Assert.True(new FileInfo(log.Path).Length <= 200);
        Assert.True(File.Exists(log.Path + ".old"));
    }

    [Fact]
    public void A_full_disk_stops_nothing_and_the_log_goes_on_when_there_is_room()
    {
        if (!OperatingSystem.IsLinux()) return;
        var log = new LogFile("full.log");
        Directory.CreateDirectory(Path.GetDirectoryName(log.Path)!);
        // Writes to this device fail for want of space. Once the link is deleted, the same LogFile
        // must open its path anew.
        File.CreateSymbolicLink(log.Path, "/dev/full");
        log.Write("lost");
        log.Write("lost");
        File.Delete(log.Path);
        log.Write("kept");
        log.Close();
        Assert.Equal("kept", File.ReadAllText(log.Path)[24..].Trim());
    }
}
