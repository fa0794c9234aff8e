using System.Globalization;

namespace Duzu;

/// <summary>
/// All tests live on one day, a quiet Tuesday, from whose noon their clocks run on: what is on sale, announced or over doesn't depend on when they run.
/// Windows that they open live on it, too. Who tests a sale or a midnight moves on from there.
/// </summary>
public static class Calendar
{
    private static readonly DateTime noon_ = new(2027, 1, 12, 12, 0, 0, DateTimeKind.Utc);

    [ModuleInitializer]
#pragma warning disable RS0030 // What runs ahead does so of this one.
    internal static void Begin() => Environment.SetEnvironmentVariable("DUZU_AHEAD", $"{(long)(noon_ - DateTime.UtcNow).TotalSeconds}");
#pragma warning restore RS0030

    public static DateTimeOffset Now => new(Engine.Clock.DeviceNow);

    /// <summary>The "when" of something that comes again and again, as the back end's files say it.</summary>
    public static string When(double hoursAgo, double hours, int everyDays) => string.Create(CultureInfo.InvariantCulture,
        $$"""{ "begins": "{{Now.AddHours(-hoursAgo):O}}", "hours": {{hours}}, "everyDays": {{everyDays}} }""");
}
