namespace Duzu;

/// <summary>Whether the player can take along what they had in the earlier version of the game.</summary>
public sealed class SnapUserMigrationController : AbstractController<SnapUserMigrationController>
{
    private const string Declined = "1";
    private Dictionary<string, long> _snapMigrationData = [];
    private bool ShownPopupInSession;

    public void ParseMigrationData(JSONNode data)
    {
        _snapMigrationData = data.Entries.ToDictionary(entry => entry.Key, entry => entry.Value.Long);
        ShownPopupInSession = false;
    }

    public bool shouldShowPortButton() => _snapMigrationData.ContainsKey("attemptsLeft");
    public bool isValidForMigration() => getNumberOfAttemptsLeft() > 0;
    public long getNumberOfAttemptsLeft() => _snapMigrationData.GetValueOrDefault("attemptsLeft");

    /// <summary>Whether to remind the player: once a login, until they have declined.</summary>
    public bool ShouldShowPromoPopup() =>
        isValidForMigration() && _snapMigrationData.GetValueOrDefault("shouldShowPromo") != 0 && !ShownPopupInSession
            && DuzuCache.SnapMigrationPopup != Declined;

    internal void OnPromoShown()
    {
        ShownPopupInSession = true;
        TW.StatsController.CountV2("popup", 1, "snap_migration", "show");
    }

    /// <summary>Notes that the popup was closed without an id.</summary>
    internal void SnapPopupRejected()
    {
        if (!ShownPopupInSession || DuzuCache.SnapMigrationPopup == Declined) return;
        DuzuCache.SnapMigrationPopup = Declined;
        TW.StatsController.CountV2("popup", 1, "snap_migration", "close");
        TW.StatsController.CountV2("button", 1, "snap_migration", "no");
    }

    internal void PortCallback(SnapPortResponse answer)
    {
        if (answer.returnCode == SnapPortStatus.SUCCESS) _snapMigrationData.Clear();
        else
            _snapMigrationData["attemptsLeft"] = answer.attemptsLeft
                ?? Math.Max(0, getNumberOfAttemptsLeft() - (answer.returnCode == SnapPortStatus.INVALID_SNAP_ID ? 1 : 0));
    }
}

/// <summary>Lets the popup for the earlier version's id show itself when the server wants it.</summary>
public sealed class SnapMigrationAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.SNAP_PORT_DETAILS_POPUP;
    public int GetPriority() => 290;
    public bool CanShow() => SnapUserMigrationController.Instance.ShouldShowPromoPopup();
    public void OnShowComplete(bool shown) { if (shown) SnapUserMigrationController.Instance.OnPromoShown(); }
}

public static partial class DuzuCache
{
    /// <summary>"1" when the player wants to hear no more of the earlier version; otherwise empty.</summary>
    public static string SnapMigrationPopup { get => snapMigrationPopup_.Value; set => snapMigrationPopup_.Value = value; }
    private static readonly CacheValue<string> snapMigrationPopup_ = Text(PerPlayer("tw:t:snap_migration_popup"));
}

public sealed class EarlierGameFeature : Feature
{
    public override void OnLogin(UserGetResponse answer) => SnapUserMigrationController.Instance.ParseMigrationData(answer.user.Node["snapPortData"]);
}
