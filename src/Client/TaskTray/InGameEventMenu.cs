namespace Duzu;

/// <summary>In the menu of an online game: the ways to the events whose tasks it fills.</summary>
public sealed class InGameEventMenu : Component
{
    [Bound] private InGameEventButton Entry = null!;
    private readonly List<InGameEventButton> entries_ = [];

    /// <summary>The menu opens. Where there is no event, there is none for the whole game.</summary>
    protected override void OnEnabled()
    {
        var events = GameController.Instance.Game is { IsOfflineGame: false } ? InGameEvents.Running.ToArray() : [];
        while (entries_.Count < events.Length) entries_.Add(Views.Copy(Entry, Object));
        foreach (var (i, entry) in entries_.Index())
        {
            entry.Object.SetActive(i < events.Length);
            if (i < events.Length) entry.Show(events[i]);
        }
        Object.SetActive(events.Length > 0);
    }
}

/// <summary>One of them.</summary>
public sealed class InGameEventButton : Component
{
    [Bound] private Picture EventIcon = null!;
    [Bound] private Label EventName = null!;
    [Bound] private Badge RedDot = null!;
    private InGameEvent event_ = null!;

    public void Show(InGameEvent row)
    {
        event_ = row;
        EventIcon.Art = row.Picture();
        EventName.UpdateTokenAndRefresh(row.Token());
        RedDot.Count = row.ReadyCount();
    }

    private void OnPressed()
    {
        Object.GetComponentInParent<BurgerMenu>()!.CloseMenu();
        event_.Press("menu");
    }
}
