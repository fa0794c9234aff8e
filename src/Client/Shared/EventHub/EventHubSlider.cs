namespace Duzu;

/// <summary>A bubble with news of a card in the lobby, and a ring around that card.</summary>
public abstract class EventHubSlider : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] protected Label TitleName = null!;
    [Bound] private Shape Ring = null!;
    private LobbyEntry? entry_;
    private Shape? ring_;
    private Action? ButtonAction;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += OnSliderButtonClick;

    protected void Fill(LobbyEntry entry, LobbyNews news)
    {
        entry_ = entry;
        ButtonAction = news.OnSliderButtonClick;
        Icon.Art = news.Picture.Length > 0 ? news.Picture : entry.FeatureSprite;
    }

    internal void Show(LobbyCard card, NewsPlace.Spot spot, float duration)
    {
        Object.SetActive(true);
        NewsPlace.Speaker = Object;
        // The row of cards may have been made anew since the news came out of this one.
        if (card.Exists())
        {
            // As the first part of the card it lies under the card's number.
            ring_ = Views.Copy(Ring, card.Object);
            ring_.Object.MoveToBack();
        }
        var scale = Stand(spot);
        Frame.Scale = default;
        Frame.Scale(scale, duration).Ease(Ease.OutBack);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_SCROLL_SNAP, SOUNDPOOL.COMMON);
    }

    protected override void OnEnabled() => Follow(Stage.Reshaped, StandAnew);

    private void StandAnew()
    {
        if (NewsPlace.Find() is not { } spot) return;
        Tweens.Kill(Frame, complete: true);
        Stand(spot);
    }

    /// <summary>Places the bubble in the room for news, and returns its scale.</summary>
    protected virtual float Stand(NewsPlace.Spot spot)
    {
        var scale = spot.Room.Width / Frame.Width;
        Frame.Pivot = new(.5f, 1);
        (Frame.Scale, Frame.Position) = (new(scale), new(spot.Room.Center.X, spot.Room.Top));
        return scale;
    }

    internal void Hide(float duration)
    {
        Frame.Scale(0, duration).Ease(Ease.InBack).OnComplete(() => Object.SetActive(false));
        // The card may have gone, and its ring with it.
        if (ring_.Exists()) ring_.Object.Destroy();
    }

    private void OnSliderButtonClick()
    {
        if (entry_ == null) return;
        TW.StatsController.CountV2("button", 0, "event_hub", entry_.KindName, "slider");
        if (ButtonAction == null) entry_.Press();
        else if (!Utils.CheckAndShowOfflinePopup()) ButtonAction();
    }
}

/// <summary>A bubble that tells of something that has begun in a feature, or is new.</summary>
public sealed class EventHubLiveSlider : EventHubSlider
{
    [Bound] private Label Left = null!;
    [Bound] private SceneObject Words = null!, Time = null!, Clock = null!;

    internal void LiveSliderData(LobbyEntry entry, LobbyNews news)
    {
        Fill(entry, news);
        TitleName.UpdateTokenAndRefresh(news.Token, news.Args);
        var left = LobbyEntries.Ask(news.SecondsLeft);
        Clock.SetActive(left > 0);
        Left.Text = left > 0 ? LobbyCard.TimeText(left) : "";
    }

    protected override float Stand(NewsPlace.Spot spot)
    {
        // Beside the words of an upright window: two lines leave no room for a third.
        Time.SetParent(NewsPlace.IsBroad ? Words : Object, false);
        return base.Stand(spot);
    }
}

/// <summary>A bubble that tells of something to do in a feature, with a button that leads to it.</summary>
public sealed class EventHubTaskSlider : EventHubSlider
{
    [Bound] private Label Description = null!, BtnCTA = null!;
    [Bound] private SceneObject Line = null!, Action = null!;

    internal void TaskSliderData(LobbyEntry entry, EventHubTaskTryMeta task)
    {
        Fill(entry, task);
        TitleName.UpdateTokenAndRefresh(LobbyEntries.Ask(entry.Title, entry.TitleText));
        Description.UpdateTokenAndRefresh(task.taskTitle, task.Args);
        BtnCTA.UpdateTokenAndRefresh(task.buttonCta);
    }

    protected override float Stand(NewsPlace.Spot spot)
    {
        // Beside the words of an upright window, below those of a broad one.
        Action.SetParent(NewsPlace.IsBroad ? Object : Line, false);
        return base.Stand(spot);
    }
}
