namespace Duzu;

/// <summary>How important something is that opens by itself in the lobby. The most important comes first.</summary>
public enum LobbyWeight
{
    /// <summary>
    /// Something that tells, explains or sells. One opens on a visit that has nothing more important, or as many as the player's limit allows.
    /// </summary>
    News,
    /// <summary>
    /// Something that is the player's, such as a prize. It opens while fewer than two windows have opened on this visit, or fewer than the player's limit
    /// allows.
    /// </summary>
    Prize,
    /// <summary>Something that the player has paid for, and looks for.</summary>
    Bought,
    /// <summary>Something that would be too late on the next visit, or that answers what the player has just done. It opens whatever else there is.</summary>
    Urgent,
    /// <summary>Money that the purse keeps back until it has been seen.</summary>
    Money,
}

/// <summary>A popup that a feature offers when the player comes into the lobby. The class needn't be registered anywhere.</summary>
public interface ILobbyAutoShow
{
    int GetPopUpId();
    /// <summary>The popup's priority: those with a higher one are asked first.</summary>
    int GetPriority();
    bool CanShow();
    /// <summary>Calls back once: with the popup, ready to be shown, or with null when it can't be had after all.</summary>
    void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    void OnShowComplete(bool shown) { }
    LobbyWeight Weight => LobbyWeight.News;
    /// <summary>Whether the popup sells something. Of popups with the same priority, those that explain something come first.</summary>
    bool Sells => false;
}

/// <summary>Chooses among the popups that want to show themselves.</summary>
public interface IAutoShowScheduler
{
    bool AutoPopupsInitialized { get; }
    int PendingAutoShowCount { get; }
    bool IsGameAskedFor { get; }
    void RegisterDynamicAutoShow(IEnumerable<ILobbyAutoShow> providers);
    void OnPopUpShowed(int hashId);
}

public sealed record AutoShow(Func<PopupController, IAutoShowScheduler> Scheduler);
