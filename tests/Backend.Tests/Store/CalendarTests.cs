namespace Duzu.Backend.Tests;

/// <summary>Base of tests that follow a calendar: with a store of its own, and a first day to count from.</summary>
public abstract class CalendarTests : IDisposable
{
    protected static readonly DateTimeOffset first_ = Calendar.Now;

    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    protected readonly Database database_;

    protected CalendarTests()
    {
        database_ = new(Path.Combine(folder_, "backend.db"));
        Migrations.Run(database_);
    }

    public void Dispose()
    {
        database_.Dispose();
        Directory.Delete(folder_, true);
    }
}
