/*
 * Covers three stores that keep data on the disk: the typed DiskCache with its size limit and
 * lifetimes, the named sections of DiskCacheHandler, and JSONSerDe, which picks a class by a name
 * in the text. The tests write, then load again through a new cache or a restart, and feed in
 * damaged files. Time comes from the test's clock, which starts at a fixed moment and moves only
 * by stage.Step.
 */
using TWDiskCache;

namespace Duzu.Tests;

public sealed class DiskCacheTests() : ClientWorld(new(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc))
{
    public sealed class Profile
    {
        public string Id = "";
        public string? Name;
        public int Wins;
    }

    private sealed class Server : IFetchApi<Profile>
    {
        /// <summary>
        /// Shows which ids really went to the server, so answers from the cache can be told from
        /// fetched ones.
        /// </summary>
        public readonly List<string> Asked = [];
        public Task<IReadOnlyDictionary<string, Profile>?> GetItemAsync(IReadOnlyList<string> ids, CancellationToken ct)
        {
            Asked.AddRange(ids);
            return Task.FromResult<IReadOnlyDictionary<string, Profile>?>(ids.ToDictionary(id => id, id => new Profile { Id = id, Name = "fetched" }));
        }
    }

    private static DiskCache<Profile> Make(Action<DiskCacheConfig<Profile>>? set = null)
    {
        var config = new DiskCacheConfig<Profile> { KeySelector = p => p.Id, FileName = "profiles.json", MaxItems = 3 };
        set?.Invoke(config);
        return new(config);
    }

    [Fact]
    public void The_least_recently_changed_make_room_and_the_rest_survives()
    {
        var cache = Make();
        cache.Load();
        Assert.False(cache.IsDirty);
        // Each step is a second, so c is stamped start + 2 = 1777636802. The second "a" renews its
        // stamp to start + 3, which leaves b as the oldest when d needs the third place.
        foreach (var id in new[] { "a", "b", "c", "a", "d" })
        {
            cache.Upsert(new() { Id = id, Wins = 5 });
            stage.Step(1);
        }
        // An item with an empty key is not stored; otherwise it would push out another one.
        cache.Upsert(new() { Id = "" });
        cache.Save();
        Assert.False(cache.IsDirty);
        // Name is null and is left out of the file.
        Assert.Contains("""{"Item":{"Id":"c","Wins":5},"LastUpdateUnix":1777636802,"TtlUnix":0}""", File.ReadAllText(cache.FilePath));

        cache = Make();
        cache.Load();
        Assert.Equal(["a", "c", "d"], cache.GetManyFromCache(["a", "b", "c", "d"], false).Keys.Order());
        // Counts what was really removed: x is unknown, so the result is 2 and only d remains.
        Assert.Equal(2, cache.RemoveMany(["a", "c", "x"]));
        Assert.Equal(1, cache.Count);
    }

    [Fact]
    public async Task Expired_items_are_fetched_anew()
    {
        var server = new Server();
        var cache = Make(c => c.Api = server);
        cache.Upsert(new() { Id = "old", Name = "kept" }, 10);
        cache.Upsert(new() { Id = "new", Name = "kept" });
        // Exactly the lifetime of "old", which already counts as expired. "new" was given no
        // lifetime and stays.
        stage.Step(10);
        Assert.Empty(cache.GetManyFromCache(["old"], false));
        Assert.Single(cache.GetManyFromCache(["old"], true));
        // With true the call returns only what is still valid and asks nobody, as the single "old"
        // in Asked confirms later.
        Assert.Single(await cache.GetManyAsync(["old", "new"], true));
        var found = await cache.GetManyAsync(["old", "new"]);
        Assert.Equal(("fetched", "kept"), (found["old"].Name, found["new"].Name));
        Assert.Equal(["old"], server.Asked);
        // What was fetched has replaced the expired item in the cache.
        Assert.Equal("fetched", cache.GetManyFromCache(["old"], false)["old"].Name);
    }

    /// <summary>
    /// A text that is cut off loads as empty and marks the cache as changed. Null and entries
    /// without an item are skipped without such a mark. In the last row the unknown member does no
    /// harm, and a, whose lifetime ended at second 3, is up against b, which has none; one item is
    /// left.
    /// </summary>
    [Theory]
    [InlineData("{\"a\":{\"Item\":", 0, true)]
    [InlineData("null", 0, false)]
    [InlineData("""{"a":null,"b":{"LastUpdateUnix":1}}""", 0, false)]
    [InlineData("""{"a":{"Item":{"Id":"a","More":1},"LastUpdateUnix":1,"TtlUnix":2},"b":{"Item":{"Id":"b"}}}""", 1, false)]
    public void Any_file_can_be_loaded(string text, int count, bool dirty)
    {
        var cache = Make();
        File.WriteAllText(cache.FilePath, text);
        cache.Load();
        Assert.Equal((count, dirty), (cache.Count, cache.IsDirty));
    }

    [Fact]
    public void Sections_are_deleted_with_what_is_below_them_only()
    {
        var sections = TW.DiskCacheHandler.getInstance();
        // "quest/10/config" begins with the same letters as "quest/1" but is not below it, so a
        // plain comparison of prefixes would delete too much.
        foreach (var name in new[] { "quest/1/config", "quest/10/config", "quest/1" }) sections.UpdateData(name, "e", name);
        // The fallback is also kept: after the restart the same value is read without one, while a
        // section that was never read or written throws.
        Assert.Equal("{}", sections.Value("Notification", "Info", "{}"));
        sections.deleteSectionAndChildren("quest/1");
        Restart();
        sections = TW.DiskCacheHandler.getInstance();
        Assert.Equal(["quest/10/config"], sections.GetAllSectionsWithPrefix("quest"));
        Assert.Equal("{}", sections.Value("Notification", "Info"));
        Assert.Equal("Key:TWIAU not found", Assert.Throws<TW.TWException>(() => sections.Value("TWIAU", "FLEXIBLE")).Message);

        // Text that is cut off, a section that is null and a value that is null all have to end in
        // the fallback.
        foreach (var damaged in new[] { "{\"cut", """{"Notification":null}""", """{"Notification":{"Info":null}}""" })
        {
            File.WriteAllText(AppFolder.Inside("TWSDKCache.txt"), damaged);
            Restart();
            Assert.Equal("{}", TW.DiskCacheHandler.getInstance().Value("Notification", "Info", "{}"));
        }
    }

    public abstract class Shape;
    /// <summary>
    /// The full name goes into the text with the other fields, and the reader finds the class by
    /// it.
    /// </summary>
    public sealed class Circle : Shape { public string Type = typeof(Circle).FullName!; public int Radius; }

    [Fact]
    public void A_text_can_name_its_type_within_bounds()
    {
        var reader = new TW.JSONSerDe<Shape>("Type");
        Assert.Equal(3, Assert.IsType<Circle>(reader.DeSerialize(reader.Serialize(new Circle { Radius = 3 }))).Radius);
        // A name in the text may only lead to a Shape; any other existing class is refused.
        Assert.Throws<TW.TWException>(() => reader.DeSerialize("""{"Type":"System.IO.FileInfo"}"""));
    }
}
