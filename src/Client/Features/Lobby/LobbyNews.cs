using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>What an entry has to say once, in a bubble beside it.</summary>
/// <param name="Id">Nobody hears the same twice.</param>
/// <param name="Token">A sentence.</param>
public sealed record LobbyNews(string Id, string Token)
{
    public Dictionary<string, string>? Args { get; init; }
    /// <summary>The entry's own, when there is none.</summary>
    public string Picture { get; init; } = "";
    public Func<long>? SecondsLeft { get; init; }
    /// <summary>It has been said: who remembers that by themselves says it only once, too.</summary>
    public Action? Shown { get; init; }
    public bool IsSeen => Shown == null && DuzuCache.LobbyNewsSeen.Contains(Id);
    /// <summary>What a tap opens, when that isn't what the entry opens.</summary>
    public Action? Open { get; init; }
}

/// <summary>
/// The bubble comes out of the entry's card, or out of "All events" when the entry waits behind it. One after another, and
/// only while the player looks at the lobby.
/// </summary>
public sealed class EventHubLiveSlider : Component
{
    private const float showDuration = .6f, hideDuration = .3f, Stay = 5.45f, Pause = 4, Gap = 34, Edge = 24;
    private const int MostAVisit = 3, MostKept = 40;

    [Bound] private Picture Icon = null!;
    [Bound] private Label TitleName = null!, Left = null!;
    [Bound] private SceneObject Clock = null!;
    [Bound] private Frame Tail = null!;
    private (LobbyEntry Entry, LobbyNews News)? told_;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += OnSliderButtonClick;

    private static bool IsQuiet => !PopupController.Instance.IsAnyPopupActive() && PopupController.Instance.AutoPopupsInitialized && !LobbyAutoShowScheduler.IsGameAskedFor && !LobbyAutoShowScheduler.IsNewcomer;

    /// <summary>A routine of the lobby's: between two pieces of news there is no bubble.</summary>
    internal IEnumerator TellAll()
    {
        for (var told = 0; told < MostAVisit;)
        {
            yield return Wait.Seconds(Pause);
            if (!IsQuiet || Find() is not var (entry, news, card)) continue;
            told++;
            SaveEventLiveShown(news);
            ShowLiveSlider(entry, news, card);
            yield return Wait.Seconds(showDuration + Stay);
            HideSliders();
        }
    }

    private static void SaveEventLiveShown(LobbyNews news)
    {
        if (news.Shown is { } remember) remember();
        else DuzuCache.LobbyNewsSeen = [.. DuzuCache.LobbyNewsSeen.TakeLast(MostKept), news.Id];
    }

    private void HideSliders() => Frame.Scale(0, hideDuration).Ease(Ease.InBack).OnComplete(() => Object.SetActive(false));

    private (LobbyEntry, LobbyNews, LobbyCard)? Find()
    {
        var cards = Object.GetComponentInParent<LobbyFeatures>()!.Object.GetComponentsInChildren<LobbyCard>();
        foreach (var entry in Enum.GetValues<LobbyPlace>().SelectMany(LobbyEntries.Running))
        {
            if (LobbyEntries.Ask(entry.News) is not { } news || news.IsSeen) continue;
            if ((cards.FirstOrDefault(card => card.Entry == entry) ?? cards.FirstOrDefault(card => card.Entry == EventHubFeature.Hub)) is { } card) return (entry, news, card);
        }
        return null;
    }

    private void ShowLiveSlider(LobbyEntry entry, LobbyNews news, LobbyCard card)
    {
        told_ = (entry, news);
        Icon.Art = news.Picture.Length > 0 ? news.Picture : entry.FeatureSprite;
        TitleName.UpdateTokenAndRefresh(news.Token, news.Args);
        var left = LobbyEntries.Ask(news.SecondsLeft);
        Clock.SetActive(left > 0);
        Left.Text = left > 0 ? LobbyCard.TimeText(left) : "";
        Object.SetActive(true);
        Place(card);
        Frame.Scale(ScaleOf(card.Frame), showDuration).Ease(Ease.OutBack);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_SCROLL_SNAP, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("tooltip", 0, "event_hub", entry.KindName, "slider");
    }

    private static float ScaleOf(Frame card) => card.WorldBounds.Width / card.Width;

    /// <summary>Above the card, or beside one that stands in the rail of a broad lobby.</summary>
    private void Place(LobbyCard card)
    {
        var (bounds, lobby, scale) = (card.Frame.WorldBounds, Object.Parent!.Frame.WorldBounds, ScaleOf(card.Frame));
        var size = Frame.Size * scale;
        var isBeside = card.Entry.Place == LobbyPlace.Footer && lobby.Width > lobby.Height;
        var side = bounds.Center.X < lobby.Center.X ? 1 : -1;
        var middle = isBeside ? new Vector2(bounds.Center.X + side * (bounds.Width / 2 + Gap + size.X / 2), bounds.Center.Y)
            : new(Math.Clamp(bounds.Center.X, lobby.X + size.X / 2 + Edge, lobby.Right - size.X / 2 - Edge), bounds.Top + Gap + size.Y / 2);
        Frame.Scale = new(scale);
        Frame.Position = middle;
        Tail.Position = isBeside ? middle - new Vector2(side * size.X / 2, 0) : new(bounds.Center.X, middle.Y - size.Y / 2);
        Frame.Scale = default;
    }

    private void OnSliderButtonClick()
    {
        if (told_ is not var (entry, news)) return;
        TW.StatsController.CountV2("button", 0, "event_hub", entry.KindName, "slider");
        if (news.Open == null) entry.Press();
        else if (!Utils.CheckAndShowOfflinePopup()) news.Open();
    }
}
