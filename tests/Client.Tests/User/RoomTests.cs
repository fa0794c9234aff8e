/*
 * Checks what UserController asks of the room switcher when an invitation or an interrupted game
 * comes in. Rooms stands in for the switcher and only writes down each request as text, so no
 * connection is made. The constructor signs in a player with known bets and puts Rooms in place;
 * the tests then change the scene, the bet or the current room and compare the requests.
 * InviteLiveServerAddress is checked too, since it outlives the single request.
 */
using SkiaSharp;

namespace Duzu.Tests;

public sealed class RoomTests : ClientWorld
{
    /// <summary>
    /// Records requests in the order they come. The tests steer it through CurrentRoomId and
    /// IsTournamentRoom; the other answers are fixed, except that a recorded switch counts as
    /// joining.
    /// </summary>
    private sealed class Rooms : IRoomSwitcher
    {
        public List<string> Asked = [];
        public string CurrentRoomId { get; set; } = "";
        public Match? Match => null;
        public bool IsJoiningRoom() => false;
        /// <summary>
        /// True for any room once a switch was asked for, until Asked is cleared; the id isn't
        /// compared.
        /// </summary>
        public bool IsJoiningRoom(string roomId) => Asked.Exists(said => said.StartsWith("switch", StringComparison.Ordinal));
        public bool ShouldJoinOldRoom => false;
        public News TryRoomJoinMaxRetryReached { get; } = new();
        public void TryRoomJoin(RuleType rule, GameType gameType, long betAmount, SKColor sideColor, RoomJoinFlow flowId) => Asked.Add($"join {gameType}");
        public bool TrySendPacket(WsGameMessage message) => false;
        public void Disconnect(bool goToLobby) => Asked.Add("leave");
        public bool IsRematchGame { get; set; }
        public bool IsTournamentRoom { get; set; }
        public void CheckAndSwitchRooms(string roomId, string source, long betAmount, RuleType rule, GameType gameType, RoomJoinFlow flowId) =>
            Asked.Add($"switch {roomId} {source} {gameType}");
        public void ShowSwitchTablePopup(RoomInvitation invitation) => Asked.Add($"offer {invitation.RoomId}");
        public void OnPrivateTableError(bool firePopup, bool isUnanswered) => Asked.Add($"error {firePopup}");
        public void ShowInsufficientCoins(long betAmount, string context) => Asked.Add($"coins {betAmount}");
    }

    private readonly Rooms rooms_ = new();
    private readonly UserModel player_ = new();

    public RoomTests()
    {
        DuzuCache.Init();
        player_.SetOfflineData("7", "Player");
        // These are the bets that the invitations below are measured against: 100 and 500 are on
        // the list, 200 is not.
        player_.BetConfigs["1_4"] = new() { BetAmount = [100, 500] };
        stage.Scenes.LoadAsync(SceneController.LOADING_SCENE_NAME);
        stage.Step(0);
        // The loading scene signs somebody in.
        UserController.Instance.SetCurrentUser(player_);
        UserController.Instance.RoomSwitcher = rooms_;
    }

    /// <summary>
    /// Returns only what this one invitation caused, since older requests are cleared first. An
    /// empty string means that nothing was asked of the switcher.
    /// </summary>
    private string Join(long bet, bool bypass = false, string room = "r")
    {
        rooms_.Asked.Clear();
        UserController.Instance.ProcessPrivateTableJoin(room, "ws://invited", "", RuleType.CLASSIC, bet, "join_through_code", GameType.TYPE_PRIVATE, bypass);
        return string.Join(", ", rooms_.Asked);
    }

    [Fact]
    public void An_invitation_is_taken_in_the_lobby_and_offered_in_a_game()
    {
        // Work begun before the first step of a test may be waited for in vain.
        stage.Step(0);
        // The loading scene is still open, so the invitation leads to no request yet.
        Assert.Equal("", Join(100));
        SceneController.Instance.loadLobbyScene();
        // 5000 is more than the player has: the error comes first and without its popup, then the
        // notice about coins.
        Assert.Equal("error False, coins 5000", Join(5000));
        // A negative bet and an empty room id are refused with the popup.
        Assert.Equal(("error True", "error True"), (Join(-1), Join(100, room: "")));
        ExperimentController.Instance.AddExperiment("duzu_private_table_30d", 2);
        // The bet is affordable but not among 100 and 500, so with this experiment it is refused.
        Assert.Equal("error False", Join(200));
        // A refused invitation must not send the next game to its server.
        Assert.Equal("", player_.InviteLiveServerAddress);
        Assert.Equal("switch r join_through_code TYPE_PRIVATE", Join(100));
        Assert.Equal("ws://invited", player_.InviteLiveServerAddress);
        // The bypass lets through the same 5000 that was refused above.
        Assert.Equal("switch r join_through_code TYPE_PRIVATE", Join(5000, bypass: true));

        SceneController.Instance.loadGameScene();
        Assert.Equal("offer r", Join(100));
        rooms_.CurrentRoomId = "r";
        // The player sits in the very room of the invitation, so there is nothing to offer.
        Assert.Equal("", Join(100));
        (rooms_.CurrentRoomId, rooms_.IsTournamentRoom) = ("other", true);
        // A tournament isn't interrupted, not even by an offer for another room.
        Assert.Equal("", Join(100));
    }

    [Fact]
    public void An_interrupted_game_is_offered_once()
    {
        // Work begun before the first step of a test may be waited for in vain.
        stage.Step(0);
        // Counts anew at each call, as the rows are added while the test runs.
        var offers = () => counted.Count(row => row.StartsWith("debug/old_room_rejoin/open", StringComparison.Ordinal));
        var room = new UserGetRoomInfo
        {
            RoomId = "old", LiveServerAddress = "ws://old", RType = RuleType.RUSH, gameType = (int)GameType.TYPE_1v1, BetAmount = 100,
        };
        UserController.Instance.CheckOldRoomJoinInfo(room);
        UserController.Instance.CheckOldRoomJoinInfo(room);
        // A room without an address to return to adds no offer.
        UserController.Instance.CheckOldRoomJoinInfo(new() { RoomId = "nowhere" });
        // An account was linked meanwhile: the game has begun anew.
        PlayerSession.End();
        UserController.Instance.SetCurrentUser(player_);
        UserController.Instance.RoomSwitcher = rooms_;
        UserController.Instance.CheckOldRoomJoinInfo(room);
        // One offer for four calls: the room stays known as offered even beyond the end of the
        // session.
        Assert.Equal(1, offers());

        SceneController.Instance.loadLobbyScene();
        UserController.Instance.JoinRoom(room, RoomJoinFlow.RejoinOldRoom);
        Assert.Equal(["switch old server_sent TYPE_1v1"], rooms_.Asked);
        // The address has to be set along with the switch, because the request to the switcher
        // doesn't carry it.
        Assert.Equal("ws://old", player_.InviteLiveServerAddress);
    }
}
