namespace Duzu;

/// <summary>A popup that a feature offers when the player comes into the lobby. The class is found by itself.</summary>
public interface ILobbyAutoShow
{
    int GetPopUpId();
    /// <summary>Higher ones are asked first.</summary>
    int GetPriority();
    bool CanShow();
    /// <summary>Calls back once: with the popup, ready to be shown, or with null when it can't be had after all.</summary>
    void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    void OnShowComplete(bool shown) { }
    /// <summary>It would be too late on the next visit, or answers what the player has just done: it comes whatever else there is.</summary>
    bool ComesFirst => false;
    /// <summary>A present: it has the room that a visit keeps for prizes.</summary>
    bool IsPresent => false;
    /// <summary>Whether the popup asks for money: who has a limit for a visit sees one such thing.</summary>
    bool Sells => false;
    /// <summary>It's meant for just after a game: there it comes before the others.</summary>
    bool FollowsGame => false;
    /// <summary>It's there for some days only: the first time it comes before what can be shown later, too.</summary>
    bool EndsSoon => false;
}

/// <summary>Chooses among them.</summary>
public interface IAutoShowScheduler
{
    bool AutoPopupsInitialized { get; }
    int PendingAutoShowCount { get; }
    bool IsGameAskedFor { get; }
    void RegisterDynamicAutoShow(IEnumerable<ILobbyAutoShow> providers);
    void OnPopUpShowed(int hashId);
}

public sealed record AutoShow(Func<PopupController, IAutoShowScheduler> Scheduler);
