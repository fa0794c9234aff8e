using System.Numerics;

namespace Duzu;

/// <summary>A bubble beside a card of the lobby.</summary>
public abstract class EventHubSlider : Component
{
    private const float Gap = 34, Edge = 24;

    [Bound] private Picture Icon = null!;
    [Bound] protected Label TitleName = null!;
    [Bound] private Frame Tail = null!;
    private LobbyEntry? entry_;
    private Action? ButtonAction;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += OnSliderButtonClick;

    protected void Fill(LobbyEntry entry, LobbyNews news)
    {
        entry_ = entry;
        ButtonAction = news.OnSliderButtonClick;
        Icon.Art = news.Picture.Length > 0 ? news.Picture : entry.FeatureSprite;
    }

    internal void Show(LobbyCard card, float duration)
    {
        Object.SetActive(true);
        Place(card);
        Frame.Scale(ScaleOf(card.Frame), duration).Ease(Ease.OutBack);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_SCROLL_SNAP, SOUNDPOOL.COMMON);
    }

    internal void Hide(float duration) => Frame.Scale(0, duration).Ease(Ease.InBack).OnComplete(() => Object.SetActive(false));

    private static float ScaleOf(Frame card) => card.WorldBounds.Width / card.Width;

    /// <summary>Above the card, or beside one that stands in the rail of a broad lobby.</summary>
    private void Place(LobbyCard card)
    {
        var (bounds, lobby, scale) = (card.Frame.WorldBounds, Object.Parent!.Frame.WorldBounds, ScaleOf(card.Frame));
        var size = Frame.Size * scale;
        var isBeside = card.Entry.Place == LobbyPlace.Footer && lobby.Width > lobby.Height;
        var side = bounds.Center.X < lobby.Center.X ? 1 : -1;
        var (left, right) = RoomBeside(lobby.X, lobby.Right);
        var middle = isBeside ? new Vector2(bounds.Center.X + side * (bounds.Width / 2 + Gap + size.X / 2), bounds.Center.Y)
            : new(Math.Clamp(bounds.Center.X, left + size.X / 2 + Edge, right - size.X / 2 - Edge), bounds.Top + Gap + size.Y / 2);
        Frame.Scale = new(scale);
        Frame.Position = middle;
        Tail.Position = isBeside ? middle - new Vector2(side * size.X / 2, 0) : new(bounds.Center.X, middle.Y - size.Y / 2);
        Frame.Scale = default;
    }

    /// <summary>Without the rail of a broad lobby.</summary>
    private (float Left, float Right) RoomBeside(float left, float right)
    {
        if (Object.GetComponentInParent<LobbyFeatures>()!.Object.GetComponentInChildren<LobbyFooter>() is not { } footer) return (left, right);
        var bar = footer.Frame.WorldBounds;
        if (bar.Width > bar.Height) return (left, right);
        return bar.Center.X < (left + right) / 2 ? (bar.Right, right) : (left, bar.X);
    }

    private void OnSliderButtonClick()
    {
        if (entry_ == null) return;
        TW.StatsController.CountV2("button", 0, "event_hub", entry_.KindName, "slider");
        if (ButtonAction == null) entry_.Press();
        else if (!Utils.CheckAndShowOfflinePopup()) ButtonAction();
    }
}

/// <summary>Something has begun there, or is new.</summary>
public sealed class EventHubLiveSlider : EventHubSlider
{
    [Bound] private Label Left = null!;
    [Bound] private SceneObject Clock = null!;

    internal void LiveSliderData(LobbyEntry entry, LobbyNews news)
    {
        Fill(entry, news);
        TitleName.UpdateTokenAndRefresh(news.Token, news.Args);
        var left = LobbyEntries.Ask(news.SecondsLeft);
        Clock.SetActive(left > 0);
        Left.Text = left > 0 ? LobbyCard.TimeText(left) : "";
    }
}

/// <summary>Something there is for the player to do.</summary>
public sealed class EventHubTaskSlider : EventHubSlider
{
    [Bound] private Label Description = null!, BtnCTA = null!;

    internal void TaskSliderData(LobbyEntry entry, EventHubTaskTryMeta task)
    {
        Fill(entry, task);
        TitleName.UpdateTokenAndRefresh(LobbyEntries.Ask(entry.Title, entry.TitleText));
        Description.UpdateTokenAndRefresh(task.taskTitle, task.Args);
        BtnCTA.UpdateTokenAndRefresh(task.buttonCta);
    }
}
