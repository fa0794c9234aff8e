using SkiaSharp;

namespace Duzu;

/// <summary>
/// A popup that starts games with a choice of table, rule, bet and colour. <see cref="ActionShowOnlineGamePopup"/> opens it: first
/// the tab, then <see cref="Initialize"/>, then one of the screens.
/// </summary>
public interface IOnlineStartPopUp
{
    /// <summary>The tab that was last chosen for this kind of game; empty when none was.</summary>
    string getPlayerPanel(GameType gameType, bool forOffline);
    RuleType getModeSelected(GameType gameType, bool forOffline);

    void Player2Button(bool playClick);
    void Player4Button(bool playClick);
    void Player2v2Button(bool playClick);
    void PlayerFrndButton(bool playClick);
    void setGame2v2Frnd();
    void setGame2v2Online();
    /// <summary>Chooses a private table where everybody plays alone.</summary>
    void setGamePartnerFriends(GameType gameType);
    /// <summary>Chooses a private table of two teams.</summary>
    void setGamePartnerStranger(GameType gameType);

    void Initialize(RuleType ruleType, GameType gameType, TeamPartnerType teamPartnerType, string pid, bool isOffline);
    void OnRulePick(RuleType ruleType, bool playClick);
    void OnPawnSelected(SKColor color);
    void SelectMinBetAmount(long minBetAmount);

    /// <summary>Whether there is a bet that the player can afford, when the chosen one is too high.</summary>
    bool HasAffordableBet();
    void SelectAffordableBet();

    void setOnlineState();
    void set2v2State();
    void setFriendsState();
    void setComputerState();

    void ResetSpinner();
    /// <summary>Told when an event has ended: what the bet earns for events changes.</summary>
    void OnEventEndRefresh();
    GameType GetGameType();
}
