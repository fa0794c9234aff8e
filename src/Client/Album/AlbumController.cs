using System.Globalization;
using Vantor;

namespace Duzu;

/// <param name="Id">"kitchen-1".</param>
/// <param name="Name">A text.</param>
/// <param name="Count">How many the player has.</param>
public sealed record AlbumCard(string Id, string Name, int Stars, int Count)
{
    public bool IsGolden => Stars == AlbumController.GoldenStars;
    /// <summary>"3" and a star, for a text.</summary>
    public static string StarsText(int stars) => $"{stars} <sprite name=\"star\">";
}

/// <summary>The album of the season, as the server has last told it.</summary>
public sealed partial class AlbumController : AbstractController<AlbumController>
{
    /// <summary>What the live-ops library calls it.</summary>
    public const string FeatureUri = "MAC";
    /// <summary>Stars of the rarest stickers.</summary>
    public const int GoldenStars = 5;

    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 5;
    private const long Day = 86_400_000;

    private readonly ScheduleEventData schedule_ = new();
    private bool isAsking_;

    public AlbumInfo Album { get; private set; } = new();
    public AlbumAssets Assets { get; } = new();
    public event Action? Changed;

    protected override void Initialize() => Schedule(FollowTime, 1, Beat);

    public void Take(AlbumInfo album)
    {
        Album = album;
        (schedule_.startTime, schedule_.endTime) = (Clock.UtcNow.AddMilliseconds(album.startsIn), Clock.UtcNow.AddMilliseconds(album.endsIn));
        OpenSeen();
        Assets.Resolve(album.bundle, album.version, album.crc, () =>
        {
            // By its name.
            Remind();
            Log.Tell(Changed);
        });
        Remind();
        Log.Tell(Changed);
    }

    public EventScheduleState State => Album.id.Length == 0 ? EventScheduleState.NONE : schedule_.GetState();
    public long SecondsLeft => schedule_.GetSecondsLeft();
    public bool IsUnlocked => UserController.GetCurrentUser()?.Level >= Album.levelToUnlock;
    /// <summary>The player can fill it now.</summary>
    public bool IsFeatureActiveAndEligible => State == EventScheduleState.STARTED && IsUnlocked;

    /// <summary>Pages whose reward is ready, and the album itself.</summary>
    public int ReadyCount => Album.pages.Count(page => page is { IsCompleted: true, hasCollected: false }) + (Album is { IsCompleted: true, hasCollected: false } ? 1 : 0);

    /// <param name="cardId">As its page names it.</param>
    public AlbumCard GetCard(string cardId)
    {
        var (page, index) = (Array.Find(Album.pages, page => page.CardIds.Contains(cardId)) ?? new(), int.Parse(cardId.Split('-')[^1], CultureInfo.InvariantCulture) - 1);
        return new(cardId, Assets.GetPage(page.id)?.cardTokens.ElementAtOrDefault(index) ?? "", page.rarity.ElementAtOrDefault(index), page.count.ElementAtOrDefault(index));
    }

    public async Task Refresh()
    {
        if (await Server.Call<AlbumAnswer>("/album/get") is { Success: true } answer) Take(answer.Payload!.album);
    }

    /// <summary>The next album is announced.</summary>
    private void FollowTime()
    {
        if (!isAsking_ && State == EventScheduleState.ENDED && !NetworkController.Instance.IsUserOffline()) Log.Watch(Follow());
    }

    private async Task Follow()
    {
        isAsking_ = true;
        try { await Refresh(); }
        finally { isAsking_ = false; }
    }

    /// <summary>While the game is in the background: that little is missing, and a day before the end.</summary>
    private void Remind()
    {
        void At(string name, string title, string text, long left, Dictionary<string, string> words)
        {
            if (left <= 0 || !IsFeatureActiveAndEligible || Album.IsCompleted) _TWSDK.TWSDKController.Instance.DeleteLocalNotification(name);
            else _TWSDK.TWSDKController.Instance.SetLocalNotification(new(name, LanguageManager.Instance.GetText(title, words), LanguageManager.Instance.GetText(text, words)) { DeltaTime = left });
        }

        var done = Album.pages.Count(page => page.IsCompleted);
        var words = new Dictionary<string, string> { ["Album"] = LanguageManager.Instance.GetText(Assets.EventNameToken), ["X"] = $"{Album.pages.Length - done}" };
        At("MAC_event_progress_reminder", Assets.EventNameToken, $"VTR_MAC_LN_EVENT_UPDATE_DESC_{Random.Shared.Next(1, 4)}", done >= 2 ? 2 * Day : 0, words);
        At("MAC_event_end_reminder", "TIME_RUNNING_TOKEN", "VTR_MAC_LN_EVENT_END_DESC", Album.endsIn - Day, new(words) { ["X"] = "24" });
    }

    /// <summary>The library's part of a grant that is the album's.</summary>
    internal static VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data)
    {
        var opened = Records.Read<OpenedCardPack>(data);
        Instance.Take(opened.album);
        return new() { albumRewards = new() { albumCardPackRewardResponse = new() { packId = opened.packId, stickers = opened.stickers } } };
    }
}

// What the player has seen.
public sealed partial class AlbumController
{
    private static AlbumSeen Seen => DuzuCache.AlbumSeen ?? new();

    private static void Keep(Action<AlbumSeen> change)
    {
        var seen = Seen;
        change(seen);
        DuzuCache.AlbumSeen = seen;
    }

    private void OpenSeen()
    {
        if (Album.id.Length == 0) return;
        if (Seen.album != Album.id) DuzuCache.AlbumSeen = new() { album = Album.id, foundBefore = Seen.found };
        if (Seen.found != Album.OwnedCards) Keep(seen => seen.found = Album.OwnedCards);
    }

    /// <summary>Stickers in the album before, until its end has been told.</summary>
    public int FoundBefore => Seen.foundBefore;
    public void SeeEnd() => Keep(seen => seen.foundBefore = 0);

    public bool HasSeenIntro => Seen.intro;
    public void SeeIntro() => Keep(seen => seen.intro = true);

    public IEnumerable<string> GetNewCards(AlbumPage page) => page.CardIds.Where((id, i) => page.count[i] > 0 && !Seen.cards.Contains(id));
    public int NewCardCount => Album.pages.Sum(page => GetNewCards(page).Count());
    public bool IsCardSeen(string cardId) => Seen.cards.Contains(cardId);

    public void MarkPageSeen(AlbumPage page)
    {
        if (GetNewCards(page).ToArray() is { Length: > 0 } fresh) Keep(seen => seen.cards.AddRange(fresh));
    }

    /// <summary>Where the bar of a page or, without one, of the album stood when the player last looked. From now on it's there.</summary>
    public int TakeShownPoints(string pageId, int now)
    {
        var before = pageId.Length == 0 ? Seen.points : Seen.pages.GetValueOrDefault(pageId);
        if (before != now) Keep(seen =>
        {
            if (pageId.Length == 0) seen.points = now;
            else seen.pages[pageId] = now;
        });
        return Math.Min(before, now);
    }
}

public static partial class LoginSteps
{
    public static readonly bool Album = Told<AlbumInfo>("album", album => AlbumController.Instance.Take(album));
}

public sealed class AlbumFeature : Feature
{
    public override IEnumerable<object> Rows => [new VantorFeatureEntry<AlbumGrants> { featureId = AlbumController.FeatureUri, featureName = "album" }];
}

public sealed class AlbumGrants : AbstractFeatureController
{
    public override string GetCurrentEventState() => AlbumController.Instance is { Album.id: { Length: > 0 } id } album ? $"{id}_{album.State}" : "";
    public override bool IsActive => AlbumController.Instance.IsFeatureActiveAndEligible;
    public override VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data) => AlbumController.ProcessRewardResponse(featureId, data);
}
