using System.Globalization;

namespace Duzu;

public static class Calendar
{
    /// <summary>The "when" of something that comes again and again, as the back end's files say it.</summary>
    public static string When(double hoursAgo, double hours, int everyDays) => string.Create(CultureInfo.InvariantCulture,
        $$"""{ "begins": "{{DateTimeOffset.UtcNow.AddHours(-hoursAgo):O}}", "hours": {{hours}}, "everyDays": {{everyDays}} }""");
}
