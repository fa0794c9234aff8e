using SkiaSharp;

namespace Duzu;

/// <summary>Opens the popup in which the player chooses a game. What the caller leaves open is as the player chose it the last time.</summary>
public sealed class ActionShowOnlineGamePopup : PopupAction
{
    private const float LobbySettles = .2f;

    private bool isOffline_, autoSelect_;
    private string pid_ = "";
    private GameType gameType_;
    private RuleType ruleType_;
    private TeamPartnerType teamPartnerType_;
    private long minBetAmount_;
    /// <summary>The player's colour in the last game, for players who come back from it to choose another bet.</summary>
    private SKColor color_;

    public static ActionShowOnlineGamePopup Create(RuleType ruleType, GameType gameType, long minBetAmount = 0) =>
        new() { ruleType_ = ruleType, gameType_ = gameType, minBetAmount_ = minBetAmount, autoSelect_ = true };

    public static ActionShowOnlineGamePopup Create(GameType gameType, TeamPartnerType partnerType, RuleType ruleType, long minBetAmount) =>
        new() { ruleType_ = ruleType, gameType_ = gameType, teamPartnerType_ = partnerType, minBetAmount_ = minBetAmount, autoSelect_ = true };

    public static ActionShowOnlineGamePopup Create(RuleType ruleType, GameType gameType, TeamPartnerType partnerType, SKColor color) =>
        new() { ruleType_ = ruleType, gameType_ = gameType, teamPartnerType_ = partnerType, color_ = color, autoSelect_ = true };

    public static ActionShowOnlineGamePopup CreateOnline(GameType type, RuleType ruleType, long minBetAmount = 0) =>
        new() { gameType_ = type, ruleType_ = ruleType, minBetAmount_ = minBetAmount };

    /// <param name="pid">A friend to challenge; empty for none.</param>
    /// <param name="ruleType">The rule, or none for the last one.</param>
    /// <param name="minBetAmount">The least bet to propose.</param>
    public static ActionShowOnlineGamePopup CreatePrivate(string pid, RuleType ruleType, long minBetAmount = 0) =>
        new() { gameType_ = GameType.TYPE_PRIVATE, pid_ = pid, ruleType_ = ruleType, minBetAmount_ = minBetAmount };

    /// <summary>Opens the popup from a task or an offer.</summary>
    /// <param name="action">What to open.</param>
    /// <param name="viaLobby">Whether the player is still at a game's result, which they leave first.</param>
    public static void RunFromCta(ActionShowOnlineGamePopup action, bool viaLobby)
    {
        if (viaLobby)
        {
            UserController.Instance.RoomSwitcher?.Disconnect(goToLobby: true);
            ActionController.Instance.RunActionOnCondition(action, SceneController.Instance.IsLobbyLoaded, LobbySettles);
        }
        else action.RunAction();
    }

    public static ActionShowOnlineGamePopup CreateOffline() => new() { isOffline_ = true };

    public override void Start()
    {
        // Nobody chooses another game over one that runs.
        if (!Match.IsOn) PopupController.Instance.CreateAndGetPopupAsync(OnlineGameStartPopupResolver.GetPopupHash(), Show);
    }

    private void Show(SceneObject? popup)
    {
        if (OnlineGameStartPopupResolver.GetPopupComponent(popup) is not { } start) return;
        ChooseTable(start);
        if (ruleType_ is not (RuleType.CLASSIC or RuleType.BOLT or RuleType.RUSH or RuleType.DASH_DEATH))
            ruleType_ = start.getModeSelected(gameType_, false) is var remembered && remembered != RuleType.NONE ? remembered : RuleType.CLASSIC;
        start.Initialize(ruleType_, gameType_, teamPartnerType_, pid_, isOffline_);
        if (autoSelect_) start.OnRulePick(ruleType_, false);
        PopupController.Instance.ShowPopup(popup);
        if (isOffline_) start.setComputerState();
        else if (gameType_ == GameType.TYPE_2v2) start.set2v2State();
        else if (gameType_ == GameType.TYPE_PRIVATE) start.setFriendsState();
        else start.setOnlineState();
        // After the screen has taken up what was chosen on it before.
        if (color_.Alpha != 0) start.OnPawnSelected(color_);
        start.SelectMinBetAmount(minBetAmount_);
    }

    private void ChooseTable(IOnlineStartPopUp start)
    {
        if (gameType_ is GameType.NONE or GameType.ANY)
            gameType_ = start.getPlayerPanel(GameType.TYPE_1v1, isOffline_) == "4p" ? GameType.TYPE_4p : GameType.TYPE_1v1;
        var withFriend = teamPartnerType_ == TeamPartnerType.FRIENDS;
        switch (gameType_)
        {
            case GameType.TYPE_1v1: start.Player2Button(false); break;
            case GameType.TYPE_4p: start.Player4Button(false); break;
            case GameType.TYPE_2v2:
                if (teamPartnerType_ == TeamPartnerType.NONE) withFriend = start.getPlayerPanel(gameType_, false) == "friend";
                if (withFriend) start.setGame2v2Frnd();
                else start.setGame2v2Online();
                start.Player2v2Button(false);
                break;
            case GameType.TYPE_PRIVATE:
                if (teamPartnerType_ == TeamPartnerType.NONE) withFriend = start.getPlayerPanel(gameType_, false) != "2v2";
                if (withFriend) start.setGamePartnerFriends(gameType_);
                else start.setGamePartnerStranger(gameType_);
                start.PlayerFrndButton(false);
                break;
            default: return;
        }
        if (gameType_ is GameType.TYPE_2v2 or GameType.TYPE_PRIVATE) teamPartnerType_ = withFriend ? TeamPartnerType.FRIENDS : TeamPartnerType.STRANGERS;
    }
}

/// <summary>Takes the spinner off the start popup's button: the game that was to start hasn't, and the player is still in the lobby.</summary>
public sealed class ActionResetBetSelectPopup : PopupAction
{
    public static ActionResetBetSelectPopup Create() => new();
    public override void Start() => OnlineGameStartPopupResolver.ResetSpinner();
}
