namespace Duzu;

/// <summary>A popup that a feature offers when the player comes into the lobby. The class is found by itself.</summary>
public interface ILobbyAutoShow
{
    int GetPopUpId();
    /// <summary>Higher ones are asked first.</summary>
    int GetPriority();
    bool CanShow();
    /// <summary>The server is still to say whether there is one: what matters less waits for that.</summary>
    bool IsAwaited => false;
    /// <summary>Calls back once: with the popup, ready to be shown, or with null when it can't be had after all.</summary>
    void GetPopUp(Action<SceneObject?> onLoaded);
    void OnShowComplete(bool shown);
    /// <summary>Celebrates what the player has done: newcomers see nothing else.</summary>
    bool IsEarned => false;
    /// <summary>What is given, and soon gone, comes before all that is only told, and beside the limit for a visit.</summary>
    bool ComesFirst => false;
    /// <summary>A present: of those a visit has one, the one that matters most.</summary>
    bool IsPresent => false;
    /// <summary>Whether the popup asks for money: who has a limit for a visit sees one such thing.</summary>
    bool Sells => false;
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
