namespace Duzu;

/// <summary>Everything that runs, also what the lobby has no room for.</summary>
public sealed class AllEventsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Beat = .5f;

    [Bound] private LobbyCards List = null!;

    public void OnPopupEnable()
    {
        Refresh();
        Schedule(Refresh, Beat, Beat);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        List.Show([]);
    }

    private void Refresh() => List.Show(LobbyEntries.Listed);
}
