/*
 * Puts the popups before, during and after a game into a state worth looking at. Each sample names
 * a view, and its Fill first feeds the controllers that the view relies on, then calls the view's
 * own methods as a game would. Abstract bases hold what related samples share: starting a game,
 * the cards for bets, results and rematches; the concrete ones mostly choose a view and a few
 * values. Controllers are reached through shared instances, so offers and experiments have to be
 * in place before the popup is set up.
 */
namespace Gallery;

// The popups around a game, as a player meets them.

internal abstract class StartSample(string view, GameType table, bool isOffline = false, long bet = 500) : ISample
{
    public string View => view;

    /// <summary>
    /// The popup is told about a team or private table before Initialize, and gets its matching
    /// state after it. A subclass puts offers in place before calling this, and changes the popup
    /// afterwards.
    /// </summary>
    public virtual void Fill(SceneObject view)
    {
        RerollToggleController.Instance.OnUserLogin(JSONNode.Parse("""{"reroll_opt_in": true, "pt": 2}"""));
        var start = view.GetComponentInChildren<OnlineStartPopUp>(true)!;
        if (table == GameType.TYPE_2v2) start.setGame2v2Online();
        if (table == GameType.TYPE_PRIVATE) start.setGamePartnerFriends(table);
        // Only a private table is played with friends; the others, the offline one included, pass
        // STRANGERS.
        start.Initialize(RuleType.CLASSIC, table, table == GameType.TYPE_PRIVATE ? TeamPartnerType.FRIENDS : TeamPartnerType.STRANGERS, "", isOffline);
        // Offline is asked first, because ComputerStart also passes TYPE_4p and would otherwise
        // end in the online state.
        if (isOffline) start.setComputerState();
        else if (table == GameType.TYPE_2v2) start.set2v2State();
        else if (table == GameType.TYPE_PRIVATE) start.setFriendsState();
        else start.setOnlineState();
        // The bet is chosen last, on a popup that already knows its table and state.
        start.SelectMinBetAmount(bet);
    }
}

internal sealed class OnlineStart() : StartSample("Popups/Lobby/onlineGameStartPopUpV4", GameType.TYPE_4p);
internal sealed class TeamStart() : StartSample("Gallery/More/StartTeam", GameType.TYPE_2v2, bet: 25_000);

/// <summary>Friends who want to talk, and have to pay for it.</summary>
internal sealed class FriendsStart() : StartSample("Gallery/More/StartFriends", GameType.TYPE_PRIVATE)
{
    public override void Fill(SceneObject view)
    {
        // The voice offer is made before the popup is initialized, while the voice layer is
        // switched on after it, once the friends state is set.
        VoiceStoreSample.Offer(games: 0);
        base.Fill(view);
        view.GetComponentInChildren<OnlineStartPopUp>(true)!.setVoiceLayer(true);
    }
}

/// <summary>
/// The last argument makes it offline, which leads to setComputerState in spite of the four-player
/// table.
/// </summary>
internal sealed class ComputerStart() : StartSample("Gallery/More/StartComputer", GameType.TYPE_4p, true);

/// <summary>Four events run, and each bet counts for all.</summary>
internal sealed class RunningEvent : IEventMultiplierHandler
{
    /// <summary>
    /// Sets the multiplier to 1 and then asks whether 1 is greater than 1, so the answer is always
    /// false: no booster on top of the event.
    /// </summary>
    public bool CheckForDoubleUp(out float boosterMultiplier) => (boosterMultiplier = 1) > 1;
    /// <summary>
    /// Rule and table are ignored, which keeps an event active for every combination.
    /// </summary>
    public bool CheckEventIsActive(int ruleType, int gameType) => true;
    public string Art => "Art/season-pass";

    /// <summary>
    /// Switches the experiments on, hands over one configuration for all four events, and then
    /// registers a handler for each under the same name that the configuration uses.
    /// </summary>
    public static void Begin()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_BET_AMOUNT_BELOW_START_V1, 2);
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_EVENTS_MULTIPLIER, 2);
        string[] events = [EventMultiplierEvents.RANKINGPOINTS, EventMultiplierEvents.MINIEVENT, EventMultiplierEvents.PUZZLE, EventMultiplierEvents.GOLDPASS];
        // Every event gets the same single bracket: bet 100 with mp 1.5. Two dollar signs make
        // single braces plain JSON, and only double ones insert a value.
        var brackets = string.Join(",", events.Select(name => $$"""
            "{{name}}": [{ "bet": 100, "mp": 1.5 }]
            """));
        // Priorities follow the order of the array, from 1 for RANKINGPOINTS to 4 for GOLDPASS.
        var order = string.Join(",", events.Select((name, i) => $"\"{name}\": {i + 1}"));
        EventsMultiplierController.Instance.OnLogin(JSONNode.Parse($$"""{ "version": "1", "priority": { {{order}} }, "config": { "1": { "1": { {{brackets}} } } } }"""));
        foreach (var name in events) EventsMultiplierController.Instance.RegisterHandlers(name, new RunningEvent());
    }
}

/// <summary>
/// Adds cards, running events and a lobby entry to a start popup. The bet matters here, since it
/// decides which of the configured ranges applies.
/// </summary>
internal abstract class CardsStart(string view, GameType table, long bet = 500) : StartSample(view, table, bet: bet)
{
    /// <summary>
    /// Everything is prepared before base.Fill, which initializes the popup and selects the bet.
    /// </summary>
    public override void Fill(SceneObject view)
    {
        RunningEvent.Begin();
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_BET_SCREEN_EVENT_PROMOTION, 2);
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_BET_SCREEN_SALE_PROMOTION, 2);
        // Replaces the whole list, so this race is the only lobby entry afterwards. Its time left
        // is a constant 14,400 seconds, four hours, and doesn't run down.
        LobbyEntries.All =
        [
            new()
            {
                Name = "race_event", Place = LobbyPlace.Event, FeatureSprite = "Art/race-event", TitleText = "RACE_EVENT", Colour = "teal",
                SecondsLeft = () => 14_400, OnCardClick = () => { },
            },
        ];
        // The ranges suit the bets of the subclasses: 250 lies in the BRONZE range, 500 in the
        // SILVER one and also in that of the tag, and 25,000 in neither, which leaves the fallback
        // card.
        BetSelectionUIController.Instance.OnExtendedLogin(new()
        {
            dataNode = JSONNode.Parse("""
                {"betSelectionUI": {"featureActive": true, "NudgeCountLimit4p": 3, "data": {
                  "Cards": [{"match": {"ruleType": [-1], "gameType": [-1], "betAmountRange": [0, 400]}, "card": {"cardId": "BRONZE", "nameToken": "BET_CARD_TEA_HOUSE"}},
                            {"match": {"ruleType": [-1], "gameType": [-1], "betAmountRange": [401, 900]}, "card": {"cardId": "SILVER", "nameToken": "BET_CARD_NIGHT_MARKET"}}],
                  "Tags": [{"match": {"ruleType": [-1], "gameType": [-1], "betAmountRange": [500, 500]}, "tagToken": "BET_CARD_CALM"}],
                  "fallbackCard": {"cardId": "GOLD", "nameToken": "BET_CARD_LANTERN_HALL"}}}}
                """),
        });
        base.Fill(view);
    }
}

internal sealed class OnlineCards() : CardsStart("Popups/Lobby/OnlineGameStartNewPopUp", GameType.TYPE_1v1);

/// <summary>The cards for friends who want to talk.</summary>
internal sealed class FriendsCards() : CardsStart("Gallery/More/FriendsCards", GameType.TYPE_PRIVATE, 250)
{
    public override void Fill(SceneObject view)
    {
        // As in FriendsStart, the offer comes before the popup is set up and the voice layer after
        // it.
        VoiceStoreSample.Offer(games: 0);
        base.Fill(view);
        view.GetComponentInChildren<OnlineStartPopUp>(true)!.setVoiceLayer(true);
    }
}

/// <summary>An event and an offer, and the highest bet.</summary>
internal sealed class TeamCards() : CardsStart("Gallery/More/TeamCards", GameType.TYPE_2v2, 25_000)
{
    public override void Fill(SceneObject view)
    {
        // The offer has to stand before the popup is initialized in base.Fill.
        EarlyPacksSample.Offer();
        base.Fill(view);
    }
}

internal sealed class LocalStart : ISample
{
    public string View => "Popups/Lobby/localGameStartPopUpV2";
    /// <summary>
    /// No data is fed in; the popup sets itself up when it is enabled.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<OfflineStartPopupV2>()!.OnPopupEnable();
}

internal sealed class RulesSample : ISample
{
    public string View => "Popups/Lobby/RulesInfoPopupV2";

    public void Fill(SceneObject view)
    {
        var rules = view.GetComponent<RulesInfoPopUpV2>()!;
        // Rule and table are handed over before the popup is enabled.
        rules.ShowRules(RuleType.BOLT, GameType.TYPE_1v1);
        rules.OnPopupEnable();
    }
}

internal sealed class TableRulesSample : ISample
{
    public string View => "Popups/Lobby/RulesInfoPopup";
    public void Fill(SceneObject view) => view.GetComponent<RulesInfoPopUp>()!.ShowRules(RuleType.RUSH);
}

internal sealed class TableTeamRulesSample : ISample
{
    public string View => "Popups/Lobby/2v2RulesPopup";
    public void Fill(SceneObject view) => view.GetComponent<RulesInfo2v2>()!.ShowRules(RuleType.CLASSIC);
}

internal sealed class KickSample : ISample
{
    private static readonly string[] names_ = ["Clover", "Biscuit", "Pepper", "Juniper"];

    public string View => "Popups/Game/KickoutPopUp";

    /// <summary>
    /// Zip ends with the shorter side, so cards beyond the four names stay as they are. The colour
    /// comes from the position of the name, from 0 for Clover to 3 for Juniper, which needs the
    /// names to differ.
    /// </summary>
    public void Fill(SceneObject view)
    {
        foreach (var (card, name) in view.GetComponentsInChildren<PlayerKickCard>().Zip(names_))
            card.SetCardInfo(name, ConstantsDuzu.GameColorOrder[Array.IndexOf(names_, name)]);
    }
}

internal sealed class TeamRulesSample : ISample
{
    public string View => "Popups/Lobby/2v2RulesPopupV2";

    public void Fill(SceneObject view)
    {
        var rules = view.GetComponent<RulesInfo2v2V2>()!;
        rules.ShowRules(RuleType.CLASSIC, GameType.TYPE_2v2, TeamPartnerType.STRANGERS);
        rules.OnPopupEnable();
    }
}

/// <summary>
/// Builds results from one fixed table of four players, with the signed-in player always in the
/// first row. Subclasses take rows away or change ranks, pass the result to the popup, and may then
/// bring rewards and notes.
/// </summary>
internal abstract class ResultSample(string view) : ISample
{
    /// <summary>
    /// The ranks are those of a game the player has won. Result swaps the first two when the player
    /// comes second.
    /// </summary>
    private static readonly (string Name, int Avatar, int Rank, long Reward)[] Players =
        [("Marmalade", 1, 1, 2000), ("Bartholomew Clover", 3, 2, 0), ("Maximiliane-Sophie", 4, 3, 0), ("Pepper", 2, 0, 0)];

    public string View => view;
    /// <summary>
    /// Signs the sample player in on each read, so building a result also makes sure that there is
    /// a user.
    /// </summary>
    protected static string Pid => SamplePlayer.SignIn().Pid;

    /// <summary>
    /// Expects 1 or 2. The winner's id is the player's own for 1 and "2" otherwise, which is the id
    /// given to the second row.
    /// </summary>
    protected static WinMeta Result(int myRank)
    {
        var result = new WinMeta { UserId = myRank == 1 ? Pid : "2" };
        for (var i = 0; i < Players.Length; i++)
        {
            var (name, avatar, rank, reward) = Players[i];
            // Swaps first and second place along with the reward. For myRank 2 the player goes
            // from rank 1 and 2000 to rank 2 and 0, and the second row from 2 and 0 to 1 and 2000.
            // The other rows keep their values.
            if (myRank == 2 && rank is 1 or 2) (rank, reward) = (3 - rank, 2000 - reward);
            // Rows stay in table order, whatever the ranks. Index is shifted by three around the
            // table: rows 0, 1, 2 and 3 get 3, 0, 1 and 2.
            result.RewardsMeta.Add(new()
            {
                UserId = i == 0 ? Pid : $"{i + 1}", Name = name, SnAvatarId = avatar, Index = (i + 3) % 4, Rank = rank, Reward = reward,
            });
        }
        return result;
    }

    protected static void OfferClip(SceneObject view, long coins, bool hasWon)
    {
        view.GetComponentInChildren<GameClip>(true)!.SetAdsLayer(coins, hasWon);
    }

    /// <summary>
    /// Bring takes things from the end of this list, so the order decides what a smaller number
    /// shows: the level comes only with all seven.
    /// </summary>
    private static readonly ResultThing[] things_ =
    [
        new(0, "Art/level", "+250", "LEVEL_UP_TOKEN") { Title = "26", Sign = "Art/coin" },
        new(10, "Art/collection-moonflower", "+36", "COLLECTION_EVENT_NAME") { Stamps = [("x2", false)] },
        new(20, "Art/chest-gold", "3h", "CHEST_GOLD_TEXT_TOKEN") { Sign = "Art/clock" },
        new(30, "Art/league-silver", "+75", "LEAGUES_TITLE") { Rise = 1, Stamps = [("x1.5", false)] },
        new(40, "Art/season-pass", "+204", "GOLDPASS_TOKEN") { Stamps = [("x1.5", true)] },
        new(50, "Art/torch", "+2", "STREAK_EVENT_TOKEN"), new(60, "Art/piggy-bank", "+475", "PIGGY_BANK_SETTINGS"),
    ];

    /// <summary>Lays out the things and notes that a server would bring with a result.</summary>
    /// <param name="things">How many things there are.</param>
    protected static void Bring(SceneObject view, int things, params ResultNote[] notes)
    {
        ResultSteps.Run(new(new(), 1));
        var stall = view.GetComponentInChildren<ResultStall>(true)!;
        // The server's answer takes a moment.
        stall.Schedule(() =>
        {
            // Takes the last things of the list: 3 gives season pass, torch and piggy bank. More
            // than seven would throw, and only when this delayed call runs.
            stall.Lay(things_[^things..], notes);
            // The routine starts after Lay, so that the things are there when they arrive.
            stall.StartRoutine(stall.Arrive());
        }, .1f);
    }

    public abstract void Fill(SceneObject view);
}

internal sealed class Won() : ResultSample("Popups/Game/ResultPopUp_V2")
{
    public override void Fill(SceneObject view)
    {
        var result = Result(1);
        // Keeps the first two rows, the player and one opponent, for a game of two.
        result.RewardsMeta.RemoveRange(2, 2);
        view.GetComponent<ResultPopup>()!.SetResults(result, Pid, false, true, false, false, false, true, 20, false, true);
        OfferClip(view, 2000, hasWon: true);
        // The quest is played before Bring, whose delayed call lays the quest card among the
        // notes.
        QuestSample.Play();
        Bring(view, 7, new ResultNote(11, "Widgets/QuestResultCard"), new(20, "Widgets/CoOpEventResultScreen"));
    }
}

/// <summary>The player has finished first, while the others still play.</summary>
internal sealed class FinishedFirst() : ResultSample("Gallery/More/FinishedFirst")
{
    public override void Fill(SceneObject view)
    {
        var result = Result(1);
        // Only the player's own row is left, as nobody else has a place yet.
        result.RewardsMeta.RemoveRange(1, 3);
        view.GetComponentInChildren<ResultPopup>(true)!.SetResults(result, Pid, false, false, false, false, false, false, 0, false, false);
        // The callback fills the card of the note. The task asks for 4 and stands at 3 of 4, so
        // the card shows one that is nearly done.
        Bring(view, 3, new ResultNote(30, "Widgets/DailyResultCard", card => card.GetComponent<DailyResultCard>()!.Show(
            new() { taskName = [SampleTask.Text(QuestDeed.Out, 4)], taskProgress = [3, 4], taskIconKey = "out", taskMilestone = 2 }, 1)));
    }
}

/// <summary>A game for a high bet is lost, and the player can have coins back.</summary>
internal sealed class LostMuch() : ResultSample("Gallery/More/LostMuch")
{
    public override void Fill(SceneObject view)
    {
        // The offer to recover coins is prepared before SetResults, so that it exists when the
        // popup is set up for a loss.
        LostCoins.Offer();
        var result = Result(2);
        // Leaves the player in second place with nothing and the winner with 2000.
        result.RewardsMeta.RemoveRange(2, 2);
        view.GetComponentInChildren<ResultPopup>(true)!.SetResults(result, Pid, false, true, false, false, false, true, 20, false, true);
        Bring(view, 2);
    }
}

internal sealed class AtOneDevice() : ResultSample("Popups/Game/ResultPopUp")
{
    /// <summary>
    /// All four rows are kept, and neither rewards nor a clip follow.
    /// </summary>
    public override void Fill(SceneObject view) =>
        view.GetComponent<ResultPopup>()!.SetResults(Result(1), Pid, false, true, true, true, false, false, 0, false, false);
}

internal sealed class Lost() : ResultSample("Gallery/More/Lost")
{
    public override void Fill(SceneObject view)
    {
        // The same offer as in LostMuch, but with all four players listed and no things brought
        // along.
        LostCoins.Offer();
        view.GetComponentInChildren<ResultPopup>(true)!.SetResults(Result(2), Pid, false, true, false, false, false, true, 20, false, true);
    }
}

internal sealed class LostCoins : ISample
{
    public string View => "Popups/Game/UserLeaveResultsPopUp";

    /// <summary>
    /// Also used by the result samples with a loss. The configuration has to be set before
    /// OnGameEnd reports a game that it applies to.
    /// </summary>
    internal static void Offer()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_CASH_TO_COIN_RECOVERY, 3);
        // The equation and the slider both cover 250 to 100,000 coins, and the game reported
        // below, with 250 to 25,000, lies within that.
        RecoverCoinController.Instance.Config = Records.Read<RecoverCoinConfigData>(JSONNode.Parse("""
            {"recoverCoinEquation": [{"type": "linear", "range": {"min_coin": 250, "max_coin": 100000}, "constants": {"c": 125}}],
              "coinSliderInterval": [{"minBetAmount": 250, "maxBetAmount": 100000, "sliderInterval": 50}], "autoLobbyThresholdTime": {"thresholdTime": 15}}
            """));
        RecoverCoinController.Instance.OnGameEnd("sample", new() { minAmount = 250, maxAmount = 25_000 });
    }

    public void Fill(SceneObject view)
    {
        // The signed-in user is kept, because the popup is given the same id and name.
        var user = SamplePlayer.SignIn();
        Offer();
        view.GetComponent<UserLeaveResultsPopUp>()!.Init(user.Pid, 1, user.Name);
    }
}

internal sealed class TeamWon() : ResultSample("Popups/Game/2v2ResultPopUp")
{
    public override void Fill(SceneObject view)
    {
        // Turns a game of single players into one of teams: the second row joins the player at
        // rank 1 with 2000, and the last two share rank 2 with their rewards left at 0.
        var result = Result(1);
        (result.RewardsMeta[1].Rank, result.RewardsMeta[1].Reward, result.RewardsMeta[2].Rank, result.RewardsMeta[3].Rank) = (1, 2000, 2, 2);
        view.GetComponent<ResultPopupTwoVTwo>()!.SetResults(result, false, false, false, 0);
        QuestSample.Play();
        // Six things are all but the first of the list, so the level is left out.
        Bring(view, 6, new ResultNote(0, "Widgets/ChestFullLayer"), new(31, "Widgets/QuestResultCard"));
        OfferClip(view, 2000, hasWon: true);
    }
}

internal sealed class ExitSurvey : ISample
{
    public string View => "Popups/Game/GameExitSurvey";

    public void Fill(SceneObject view)
    {
        // All three options are listed for leaving before a dice roll and none for after it. Their
        // texts travel along as English localizations, so each option token has to appear in both
        // places.
        GameExitSurveyController.Instance.Take(JSONNode.Parse("""
            {"version": "1", "optionIds": {"withoutDiceRoll": ["1", "2", "3"], "afterDiceRoll": []}, "options": {"1": "SAMPLE_WAIT", "2": "SAMPLE_RULES", "3": "SAMPLE_OTHER"},
              "localizations": {"en": {"SAMPLE_WAIT": "It takes too long to begin", "SAMPLE_RULES": "I don't know how to play", "SAMPLE_OTHER": "Something else"}}}
            """));
        view.GetComponent<GameExitSurvey>()!.OnPopupEnable();
    }
}

internal sealed class StreakRules : ISample
{
    public string View => "Popups/Game/InGameStreakInfoPopup";

    public void Fill(SceneObject view)
    {
        // The rules arrive as they would when joining a room, shown by the packet type, and have
        // to be there before the popup is enabled.
        InGameStreakController.Instance.HandleServerFeatureData(JSONNode.Parse("""
            {"cv": "sample", "cfg": {"milestones": [{"targetSp": 4, "reward": {"coins": 50}}], "decay": {"zeroSpTurns": 3, "zeroSpPenalty": 1},
              "moves": {"ROLL_SIX": 1, "LAND_SAFE": 1, "ENTER_HOME_LANE": 2, "PAWN_KILL": 3, "REACH_HOME": 3, "PAWN_CAPTURED": 2}}}
            """), typeof(RoomJoinAckPacket));
        view.GetComponent<InGameStreakInfoPopup>()!.OnPopupEnable();
    }
}

internal sealed class RematchRequest : ISample
{
    public string View => "Popups/Game/RematchRecieverPopup";
    /// <summary>
    /// The answer goes to an empty callback, so pressing a button starts no game.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<RematchRecievePopup>()!.Initialize(new() { Name = "Marmalade", Avatar = 1, BetAmount = 500 }, 20,
        "result_screen", _ => { });
}

/// <summary>Four players who may play again, with what each has answered.</summary>
internal abstract class RematchSample(string view) : ISample
{
    /// <summary>
    /// The position in this list ties a player to a card. The first one is the player himself.
    /// </summary>
    private static readonly (string Name, RematchStatus Status)[] players_ =
        [("Marmalade", RematchStatus.ACCEPT), ("Bartholomew Clover", RematchStatus.PENDING), ("Pepper", RematchStatus.REJECT), ("Juniper", RematchStatus.ACCEPT)];

    public string View => view;

    public virtual void Fill(SceneObject view)
    {
        // Cards are filled in the order in which they are found in the view. A view with more than
        // four would run past the end of players_.
        foreach (var (i, card) in view.GetComponentsInChildren<RematchCard>(true).Index())
        {
            // The status is set on the player before Initialize, which hands that player to the
            // card.
            var player = new GamePlayer { RematchStatus = players_[i].Status };
            player.InitWithPlayerInfo(new() { pid = $"{i + 1}", name = players_[i].Name, avatar = i + 1, index = i });
            card.Initialize(player, isSelf: i == 0);
        }
    }
}

internal sealed class HostsRematch() : RematchSample("Popups/Game/RematchPopup")
{
    public override void Fill(SceneObject view)
    {
        base.Fill(view);
        // Hidden after the cards are filled: the host's view goes without the waiting text, which
        // AskedRematch sets instead.
        view.FindDeep("WaitingTextLayer")!.SetActive(false);
    }
}

internal sealed class AskedRematch() : RematchSample("Popups/Game/RematchSenderPopup")
{
    public override void Fill(SceneObject view)
    {
        base.Fill(view);
        view.FindDeep("WaitingText")!.GetComponent<Label>()!.UpdateTokenAndRefresh("WAITING_FOR_RESPONSE");
        // The end is given on the steady clock, 20 seconds from now, so it has to be computed from
        // SteadyNow and not from the time of day.
        view.GetComponentInChildren<TimerPanel>(true)!.Init(new() { EndTimeMs = Utils.SteadyNow() + 20_000, TimerToken = "GLOBAL_TIMER_EX" });
    }
}

internal sealed class PrivateTable : ISample
{
    public string View => "Popups/Game/NewPrivateTableShareandInvite";
    public void Fill(SceneObject view) => view.GetComponent<NewJoinPrivateTablePopup>()!.Initialize(true, "K7MPA2Q", 500, false, GameType.TYPE_PRIVATE);
}

internal sealed class OnlineNudge : ISample
{
    public string View => "Popups/Loading/OnlineNudgeInPrivateGamePopup";
    public void Fill(SceneObject view) => view.GetComponent<OnlineNudgeInPrivateGamePopup>()!.Init(true);
}

internal sealed class PreGame : ISample
{
    public string View => "Board/PreGameStart2v2";
    /// <summary>
    /// Shows the waiting layer of the component whose invitation layer CallPartner shows.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<PreGameStartLayer2v2>()!.ShowWaitingLayer();
}

internal sealed class CallPartner : ISample
{
    public string View => "Gallery/More/CallPartner";
    public void Fill(SceneObject view) => view.GetComponent<PreGameStartLayer2v2>()!.ShowShareAndInviteLayer("K7MPA2Q");
}

internal sealed class ClipForRoll : ISample
{
    public string View => "Popups/Game/LocalAdRewardPopup";

    public void Fill(SceneObject view)
    {
        // No popup component takes part here; the two labels get their tokens directly, and NUM in
        // the second becomes 4.
        view.FindDeep("Description")!.GetComponent<Label>()!.UpdateTokenAndRefresh("WATCH_AD_ROLL");
        view.FindDeep("AdsLefttext")!.GetComponent<Label>()!.UpdateTokenAndRefresh("WATCH_AD_POPUP_TXT02", ("NUM", "4"));
    }
}

internal sealed class PigOfHighBets : ISample
{
    public string View => "Popups/Game/MandatePiggyPopUp";
    public void Fill(SceneObject view) => view.GetComponent<PiggyMandatePopUp>()!.OnPopupEnable();
}

internal sealed class Boards : ISample
{
    public string View => "Gallery/More/BoardSelection";

    public void Fill(SceneObject view)
    {
        // The waiting layer and the selection are made active before the animation is started on
        // them, and the message is hidden. First throws if the view has no part of that name.
        view.GetComponentInChildren<WaitingLayerComponent>(true)!.Object.SetActive(true);
        view.Descendants(true).First(part => part.Name == "BoardSelection").SetActive(true);
        view.Descendants(true).First(part => part.Name == "Message").SetActive(false);
        // The second argument is the board that is chosen, and it is one of the four offered.
        view.GetComponentInChildren<BoardSelector>(true)!.PlaySelection(["default", "3", "6", "8"], "6");
    }
}
