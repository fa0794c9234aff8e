namespace Duzu.Backend.Tests;

public sealed class TableTests : IDisposable
{
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    private ScriptedClient[] Start(RuleType rule = RuleType.CLASSIC, GameType type = GameType.TYPE_1v1, int people = 2)
    {
        var clients = Enumerable.Range(0, people).Select(_ => world_.NewPlayer()).ToArray();
        foreach (var client in clients) client.Join(rule, type, 100);
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        return clients;
    }

    [Fact]
    public void A_cut_link_comes_back_to_the_same_position()
    {
        var clients = Start();
        world_.PassUntil(() => clients[0].HasTurn && !clients[0].Me.IsInDiceRoll);
        clients[0].IsIdle = true;
        var (board, dice) = (clients[0].Board, clients[0].Me.DiceDealt);
        world_.Cut(clients[0]);

        // The key of one player doesn't open the seat of another.
        var thief = world_.Connect(clients[1].Pid);
        thief.ComeBack(clients[0].Game!);
        Assert.False(thief.Last<ReconnectAckPacket>().Success);
        thief.Say(new ClosePacket(clients[0].Pid, "", "", 2, ""));
        Assert.Equal(-1, thief.Last<CloseConnectionAckPacket>().Coins);

        var back = world_.Connect(clients[0].Pid);
        back.IsIdle = true;
        back.ComeBack(clients[0].Game!);
        Assert.True(back.Last<ReconnectAckPacket>().Success);
        Assert.Equal((board, dice), (back.Board, back.Me.DiceDealt));
        Assert.NotEmpty(back.Me.PawnHighlightMap[dice]);
        back.IsIdle = false;
        back.TakeTurn();
        world_.PassUntil(() => back.Game!.IsGameOver);
        Assert.Equal(clients[1].Board, back.Board);
    }

    [Fact]
    public void Who_asks_twice_for_a_table_is_heard_on_the_later_line()
    {
        var first = world_.NewPlayer();
        var second = world_.Connect(first.Pid);
        second.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        first.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world_.Cut(first);
        world_.PassUntil(() => second.Game!.IsActive());
    }

    [Fact]
    public void Players_hear_at_once_what_a_turn_adds_to_their_medals()
    {
        var clients = Start();
        int Told(ScriptedClient client, string task) =>
            client.Heard.OfType<AchievementNotificationPacket>().Where(news => news.TaskId == task).Sum(news => news.TaskProgress);
        world_.PassUntil(() => clients[0].Game!.IsGameOver);
        foreach (var client in clients)
            Assert.Equal((client.Me.PawnPos.Count(pawn => pawn.Value == BoardPosition.Home), client.Me.Captures),
                (Told(client, "home"), Told(client, "capture")));
    }

    [Fact]
    public void Everybody_sees_what_the_others_play_with()
    {
        var (rich, other) = (world_.NewPlayer(), world_.NewPlayer());
        var (items, royal, sky) = (world_.Server.Items, Catalogue.Shipped.Find("dice", "22")!, Catalogue.Shipped.Find("board", "9")!);
        world_.Change(() =>
        {
            items.Add(rich.Pid, royal);
            items.Raise(rich.Pid, royal);
            items.Equip(rich.Pid, royal);
            items.Add(rich.Pid, sky);
            items.Equip(rich.Pid, sky);
        });
        foreach (var client in new[] { rich, other }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world_.PassUntil(() => other.Game?.IsActive() == true);
        var seen = other.Game!.PlayersList.Single(player => player.Pid == rich.Pid);
        Assert.Equal(("22", 2), (seen.QuestAssetUsed["dice"], seen.QuestAssetUsedLevel["dice"]));
        Assert.Empty(other.Me.QuestAssetUsed);
        // There is one board for all, also for who comes back to it.
        Assert.Equal(rich.Pid, other.Me.AssetOverrides!["board"].Owner.pid);

        // What is put on at the result is there in the next game.
        world_.PassUntil(() => rich.Game!.IsGameOver && other.Game.IsGameOver);
        var picnic = Catalogue.Shipped.Find("board", "2")!;
        world_.Change(() =>
        {
            items.Add(rich.Pid, picnic);
            items.Equip(rich.Pid, picnic);
        });
        rich.Say(new RematchRequestPacket(rich.Game!.RoomId, 0));
        other.Say(new RematchAcceptPacket());
        Assert.Equal("2", other.Heard.OfType<EquippedAssetUpdatePacket>().Last(news => news.Pid == rich.Pid).QuestAssetUsed["board"]);
        Assert.Equal("2", other.Updates<CountdownStartPacket>().Last().GameAssetOverrides!["board"].AssetIdFor(other.Pid));
    }

    [Theory]
    [InlineData(RuleType.CLASSIC, "9", true)]
    [InlineData(RuleType.CLASSIC, "default", false)]
    [InlineData(RuleType.DASH_DEATH, "9", false)]
    public void Boards_are_drawn_only_where_somebody_has_brought_one_and_it_can_be_seen(RuleType rule, string id, bool isDrawn)
    {
        var clients = new[] { world_.NewPlayer(), world_.NewPlayer() };
        var (items, board) = (world_.Server.Items, Catalogue.Shipped.Find("board", id)!);
        world_.Change(() =>
        {
            items.Add(clients[0].Pid, board);
            items.Equip(clients[0].Pid, board);
        });
        foreach (var client in clients) client.Join(rule, GameType.TYPE_1v1, 100);
        world_.PassUntil(() => clients[1].Game?.IsActive() == true);
        Assert.Equal(isDrawn, clients[1].Updates<CountdownStartPacket>().Last().GameAssetOverrides != null);
    }

    [Fact]
    public void Who_plays_on_somebodys_board_is_offered_that_one_and_no_other()
    {
        world_.SetContent("bundles", """
            { "bundles": [{ "id": "b3", "title": "T", "place": "store", "price": 5, "for": { "board": "3", "hours": 24 }, "items": [[{ "assets": { "reward": { "board": { "id": ["3"] } } } }]] },
                          { "id": "b9", "title": "T", "place": "store", "price": 5, "for": { "board": "9", "hours": 24 }, "items": [[{ "assets": { "reward": { "board": { "id": ["9"] } } } }]] }] }
            """);
        var (rich, other) = (world_.NewPlayer(), world_.NewPlayer());
        var (items, sky) = (world_.Server.Items, Catalogue.Shipped.Find("board", "9")!);
        world_.Change(() =>
        {
            items.Add(rich.Pid, sky);
            items.Equip(rich.Pid, sky);
        });
        foreach (var client in new[] { rich, other }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world_.PassUntil(() => other.Game?.IsActive() == true);
        foreach (var board in new[] { "3", "9" }) other.Say(new AssetSelectPacket(board, "board"));
        Assert.StartsWith("b9", Records.Read<BundlePackData>(Assert.Single(other.Heard.OfType<AssetSelectAckPacket>()).Bundle!).PackageId);
    }

    /// <summary>The answer to the first time may have got lost.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_asks_again_for_a_game_that_has_begun_takes_the_same_seat_and_pays_once(bool knowsTable)
    {
        var clients = Start();
        world_.PassUntil(() => clients[0].HasTurn && !clients[0].Me.IsInDiceRoll);
        clients[0].IsIdle = true;
        world_.Cut(clients[0]);
        world_.Spend(clients[0], coins: 300);
        var again = world_.Connect(clients[0].Pid);
        again.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100, knowsTable ? world_.Server.FindTableOf(again.Pid)!.Id : "");
        Assert.Equal((clients[0].Board, clients[0].Me.DiceDealt), (again.Board, again.Me.DiceDealt));
        Assert.Equal((4600, world_.Players.Find(again.Pid)!.Coins), (world_.CoinsOf(again), again.Me.Coins));

        // Whoever looks for another game instead gives this one up.
        var elsewhere = world_.Connect(again.Pid);
        elsewhere.Join(RuleType.CLASSIC, GameType.TYPE_4p, 100);
        Assert.Equal(1, clients[1].Last<GameEndPacket>().WinMeta.RewardsMeta.Single(result => result.UserId == clients[1].Pid).Rank);
        Assert.Equal(RoomState.WAITING_FOR_PLAYERS, (RoomState)elsewhere.Last<RoomJoinAckPacket>().State);
    }

    [Fact]
    public void A_slow_player_is_played_for_and_then_asked_back()
    {
        var clients = Start();
        var slow = clients[0];
        slow.IsIdle = true;
        world_.PassUntil(() => slow.Me.AutoPlay);
        Assert.All(clients, client => Assert.Equal(slow.Pid, client.Last<AutoplayPacket>().Pid));
        // Others don't wait for the time-out again.
        world_.PassUntil(() => slow.HasTurn);
        var (turn, before) = (slow.Heard.Count, world_.Time.MillisecondsNow);
        world_.PassUntil(() => slow.Heard.Count > turn);
        Assert.InRange(world_.Time.MillisecondsNow - before, 0, 5000);

        slow.Say(new AutoPlayOffPacket());
        Assert.False(clients[1].Game!.GetPlayerById(slow.Pid)!.AutoPlay);

        // Coming back after a lost link says the same.
        world_.PassUntil(() => slow.Me.AutoPlay);
        var game = slow.Game!;
        world_.Cut(slow);
        slow = world_.Connect(slow.Pid);
        slow.ComeBack(game);
        Assert.False(slow.Me.AutoPlay);
        if (slow.HasTurn) slow.TakeTurn();
        world_.PassUntil(() => slow.Game!.IsGameOver);
    }

    public static TheoryData<Func<ScriptedClient, string>> OutOfTurn =>
    [
        _ => "not json",
        _ => "[]",
        other => new DiceRollActionPacket(other.Me.Index, "0").ToText(),
        other => new PawnMoveActionPacket(other.Me.Index, 0, 0).ToText(),
        _ => new DebugDicePacket(6, false).ToText(),
        _ => new GameStartActionPacket(false, 3).ToText(),
        _ => new RerollAction().ToText(),
        other => new PlayerKickPacket(other.Pid).ToText(),
        other => new RoomJoinPacket(other.Pid, "", "", 0, 0).ToText(),
    ];

    /// <param name="say">What somebody says while it is the other's turn.</param>
    [Theory, MemberData(nameof(OutOfTurn), DisableDiscoveryEnumeration = true)]
    public void Nobody_plays_for_another_or_out_of_turn(Func<ScriptedClient, string> say)
    {
        var clients = Start();
        world_.PassUntil(() => clients[0].HasTurn);
        clients[0].IsIdle = true;
        var heard = clients.Select(client => client.Heard.Count).ToArray();
        world_.Say(clients[1], say(clients[0]));
        Assert.Equal(heard, clients.Select(client => client.Heard.Count));
        Assert.True(clients[0].HasTurn);
    }

    [Fact]
    public void A_move_that_the_rules_forbid_wins_no_time()
    {
        var clients = Start();
        world_.PassUntil(() => clients[0].HasTurn && !clients[0].Me.IsInDiceRoll);
        clients[0].IsIdle = true;
        var heard = clients[0].Heard.Count;
        foreach (var pawn in new[]
        {
            -1, 4, int.MaxValue,
            Enumerable.Range(0, 4).FirstOrDefault(pawn => clients[0].Me.PawnHighlightMap.Values.All(list => list.All(able => able.PawnId != pawn)), 9),
        })
            clients[0].Say(new PawnMoveActionPacket(clients[0].Me.Index, pawn, 0));
        Assert.Equal(heard, clients[0].Heard.Count);
        clients[0].Say(new ReinitializePacket());
        Assert.InRange(clients[0].Last<ReinitializeAckPacket>().Timer, 1, 12000);
    }

    [Fact]
    public void A_process_that_dies_in_a_game_neither_takes_nor_makes_coins()
    {
        var clients = Start(type: GameType.TYPE_4p, people: 4);
        Assert.Equal(4 * 4900, world_.CoinsOf(clients));
        world_.Restart();
        Assert.All(clients, client => Assert.Equal(5000, world_.CoinsOf(client)));

        // One has won and gone with the prize: the others share what is left of the bets.
        clients = Start(type: GameType.TYPE_4p, people: 4);
        world_.PassUntil(() => clients.Any(client => client.Game!.GameEndRewardsMeta.Count == 1));
        var winner = clients.Single(client => client.Me.Rank == 1);
        winner.Leave();
        var levels = clients.SelectMany(client => client.Heard).OfType<LevelUpdatePacket>().Sum(level => level.LC);
        Assert.Equal(4900 + 240 + levels, world_.CoinsOf(winner));
        Assert.Equal(world_.Players.Find(winner.Pid)!.Coins, winner.Last<CloseConnectionAckPacket>().Coins);
        world_.Restart();
        Assert.Equal(4 * 5000 + levels, world_.CoinsOf(clients));
    }

    [Fact]
    public void Who_leaves_gives_up_the_bet_and_the_game()
    {
        var clients = Start();
        clients[0].Leave();
        Assert.Equal(4900, clients[0].Last<CloseConnectionAckPacket>().Coins);
        Assert.Equal(1, clients[1].Last<GameEndPacket>().WinMeta.RewardsMeta.Single(result => result.UserId == clients[1].Pid).Rank);
        Assert.Equal(4900 + 190 + clients[1].Heard.OfType<LevelUpdatePacket>().Sum(level => level.LC), world_.CoinsOf(clients[1]));
        clients[1].Leave();
        Assert.Equal(0, world_.Server.TableCount);
    }

    [Fact]
    public void The_computer_takes_the_place_of_a_partner_who_leaves()
    {
        var clients = Start(type: GameType.TYPE_2v2, people: 4);
        world_.PassUntil(() => clients[0].HasTurn);
        var partner = clients.Single(client => client != clients[0] && client.Me.TeamId == clients[0].Me.TeamId);
        var board = partner.Board;
        clients[0].Leave();
        Assert.Equal(board, partner.Board);
        Assert.Equal(clients[0].Pid, partner.Game!.GetReplaced(partner.Game.GetPlayerByIndex(clients[0].Me.Index)!.Pid));
        Assert.Equal(partner.Pid, partner.Last<ReplaceWithBotMessage>().pid);
        Assert.DoesNotContain(clients.Except([partner]), client => client.Heard.OfType<ReplaceWithBotMessage>().Any());
        partner.Say(new ReplaceWithBotPacket(partner.Pid, true));

        world_.PassUntil(() => partner.Game.IsGameOver);
        Assert.Equal(0, world_.Players.Find(clients[0].Pid)!.Earnings);
        Assert.Equal(1, world_.Players.Find(clients[0].Pid)!.GamesPlayed);
        Assert.Equal(partner.Me.Rank == 1 ? 190 : 0, world_.Players.Find(partner.Pid)!.Earnings);
    }

    [Fact]
    public void Whoever_is_sent_away_from_a_table_that_has_failed_is_told_what_they_own_with_their_bet()
    {
        var (one, other) = (world_.NewPlayer(), world_.NewPlayer());
        foreach (var client in new[] { one, other }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world_.PassUntil(() => one.Game!.IsActive());
        Assert.Equal(4900, world_.Players.Find(one.Pid)!.Coins);
        world_.Change(() => world_.Service<Database>()
            .Execute("CREATE TRIGGER broken BEFORE INSERT ON ledger WHEN NEW.reason NOT LIKE 'returned %' BEGIN SELECT RAISE(ABORT, 'broken'); END"));
        world_.PassUntil(() => one.Game == null && other.Game == null);
        Assert.Equal((5000, 5000), (one.Last<ForceKickPacket>().Coins, other.Last<ForceKickPacket>().Coins));
        Assert.Contains(world_.Failures, failure => failure.Contains("broke up"));
        world_.Failures.Clear();
    }

    [Fact]
    public void Friends_meet_at_a_private_table_by_its_code()
    {
        var (host, friend, stranger) = (world_.NewPlayer(), world_.NewPlayer(), world_.NewPlayer());
        // As newcomers do; there is a seat for each friend all the same.
        host.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_1v1, 500);
        var room = host.Last<RoomJoinAckPacket>();
        Assert.Matches("^[A-Z0-9]{7}$", room.PrivateKey);
        var table = world_.Server.FindPrivateTable(room.PrivateKey.ToLowerInvariant(), friend.Pid)!;
        friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 500, table.Id);
        stranger.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 500, table.Id);
        friend.Say(new GameStartActionPacket(false, 0));
        friend.Say(new PlayerKickPacket(stranger.Pid));
        Assert.Equal(3, host.Game!.GetSeatedPlayers());

        host.Say(new PlayerKickPacket(stranger.Pid));
        Assert.Equal((room.RoomId, 5000), (stranger.Last<ForceKickPacket>().RoomId, stranger.Last<ForceKickPacket>().Coins));
        Assert.Equal(2, host.Game.GetSeatedPlayers());
        host.Say(new GameStartActionPacket(false, 1));
        world_.PassUntil(() => friend.Game!.IsActive());
        stranger.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 500, table.Id);
        Assert.IsType<RejoinPacket>(stranger.Heard[^1]);
        Assert.Equal(3, friend.Game!.GetSeatedPlayers());
        world_.PassUntil(() => host.Game!.IsGameOver);

        // The same table once more.
        host.Say(new RematchRequestPacket(room.RoomId, 0));
        Assert.Equal(500, friend.Last<RematchRequestAckPacket>().BetAmount);
        friend.Say(new RematchAcceptPacket());
        // Others can come now, too, and be sent away.
        for (var visit = 0; visit < 2; visit++)
        {
            stranger.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 500, world_.Server.FindPrivateTable(room.PrivateKey, stranger.Pid)!.Id);
            Assert.Equal((RoomState.WAITING_FOR_PLAYERS, 3), (stranger.Game!.RoomState, host.Game.GetSeatedPlayers()));
            if (visit == 0) host.Say(new PlayerKickPacket(stranger.Pid));
        }
        host.Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => friend.Game!.IsActive());
        Assert.Equal(3, friend.Game.GetSeatedPlayers());
        Assert.Null(world_.Server.FindPrivateTable(room.PrivateKey, "late"));
        world_.PassUntil(() => host.Game!.IsGameOver);
        Assert.Equal(2, world_.Players.Find(friend.Pid)!.GamesPlayed);
    }

    [Fact]
    public void Two_friends_at_a_table_for_teams_play_the_computer()
    {
        var (host, friend) = (world_.NewPlayer(), world_.NewPlayer());
        host.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_2v2, 500);
        friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 500, host.Last<RoomJoinAckPacket>().RoomId);
        host.Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => friend.Game!.IsActive());
        Assert.Equal((4, host.Me.TeamId), (friend.Game!.GetSeatedPlayers(), friend.Me.TeamId));
        world_.PassUntil(() => host.Game!.IsGameOver);
    }

    [Fact]
    public void A_friend_comes_by_code_to_play_with_not_against()
    {
        var (host, friend) = (world_.NewPlayer(), world_.NewPlayer());
        host.Join(RuleType.CLASSIC, GameType.TYPE_2v2, 100, partner: TeamPartnerType.FRIENDS);
        var room = host.Last<RoomJoinAckPacket>();
        Assert.False(world_.Time.RunNext());
        Assert.Equal(1, host.Game!.GetSeatedPlayers());

        friend.Join(RuleType.CLASSIC, GameType.TYPE_2v2, 100, world_.Server.FindPrivateTable(room.PrivateKey, friend.Pid)!.Id, TeamPartnerType.FRIENDS);
        for (var game = 1; game <= 2; game++)
        {
            world_.PassUntil(() => host.Game.IsActive() && friend.Game!.IsActive());
            Assert.Equal((4, host.Me.TeamId), (host.Game.GetSeatedPlayers(), friend.Me.TeamId));
            Assert.Equal(2, host.Game.SeatedPlayers.Count(player => player.TeamId == host.Me.TeamId));
            world_.PassUntil(() => host.Game.IsGameOver && friend.Game!.IsGameOver);
            Assert.True(host.Last<GameEndPacket>().IsRematchAvailable);
            friend.Say(new RematchRequestPacket(room.RoomId, 0));
            host.Say(new RematchAcceptPacket());
        }

        // Nobody pays to play beside the computer because a line was cut for a moment.
        world_.PassUntil(() => host.Updates<CountdownStartPacket>().Count() + host.Heard.OfType<CountdownStartPacket>().Count() == 3);
        var game3 = friend.Game!;
        world_.Cut(friend);
        world_.PassUntil(() => host.Game!.IsActive());
        friend = world_.Connect(friend.Pid);
        friend.ComeBack(game3);
        Assert.Equal((true, host.Me.TeamId), (friend.Game!.IsActive(), friend.Me.TeamId));

        // Without the friend there is nobody to play with again.
        friend.Leave();
        world_.PassUntil(() => host.Game.IsGameOver);
        Assert.False(host.Last<GameEndPacket>().IsRematchAvailable);
    }

    [Fact]
    public void Of_two_friends_who_come_at_once_one_finds_a_place_beside_the_host()
    {
        var (host, friends) = (world_.NewPlayer(), new[] { world_.NewPlayer(), world_.NewPlayer() });
        host.Join(RuleType.CLASSIC, GameType.TYPE_2v2, 100, partner: TeamPartnerType.FRIENDS);
        world_.AtOnce(() =>
        {
            foreach (var friend in friends) friend.Join(RuleType.CLASSIC, GameType.TYPE_2v2, 100, host.Game!.RoomId, TeamPartnerType.FRIENDS);
        });
        Assert.Single(friends, friend => friend.Game != null);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Two_play_again_when_both_want_to(bool accepts)
    {
        var clients = Start();
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        clients[0].Say(new RematchRequestPacket(clients[0].Game!.RoomId, 0));
        clients[1].Say(accepts ? new RematchAcceptPacket() : new RematchDeclinePacket());
        if (accepts)
        {
            // With each other, also when a line is cut for a moment.
            var game = clients[1].Game!;
            world_.Cut(clients[1]);
            world_.PassUntil(() => clients[0].Game!.IsActive());
            clients[1] = world_.Connect(clients[1].Pid);
            clients[1].ComeBack(game);
            Assert.All(clients, client => Assert.Equal(2, client.Game!.GetSeatedPlayers()));
            world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        }
        else Assert.Equal(clients[1].Pid, clients[0].Last<RematchDeclineAckPacket>().Pid);
        Assert.All(clients, client => Assert.Equal(accepts ? 2 : 1, world_.Players.Find(client.Pid)!.GamesPlayed));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whose_line_is_cut_after_the_game_can_still_play_again(bool isAsked)
    {
        var clients = Start();
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        world_.Time.Pass(3000);
        var game = clients[1].Game!;
        world_.Cut(clients[1]);
        if (isAsked) clients[0].Say(new RematchRequestPacket(game.RoomId, 0));
        world_.Time.Pass(4000);
        clients[1] = world_.Connect(clients[1].Pid);
        clients[1].ComeBack(game);
        if (isAsked)
        {
            Assert.Equal(16, clients[1].Last<RematchRequestAckPacket>().Timer);
            clients[1].Say(new RematchAcceptPacket());
            world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
            return;
        }
        var state = clients[1].Last<ReconnectAckPacket>();
        Assert.Equal((true, 13_000), (state.IsRematchAvailable, state.RematchTimer));
    }

    /// <summary>A whole game at a private table; the first of them is its host.</summary>
    private ScriptedClient[] PlayAmongFriends(int count)
    {
        var clients = Enumerable.Range(0, count).Select(_ => world_.NewPlayer()).ToArray();
        clients[0].OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100);
        foreach (var friend in clients[1..]) friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, clients[0].Game!.RoomId);
        clients[0].Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        return clients;
    }

    [Fact]
    public void Who_has_said_no_to_another_game_is_not_asked_again_when_the_line_comes_back()
    {
        var clients = PlayAmongFriends(3);
        clients[0].Say(new RematchRequestPacket(clients[0].Game!.RoomId, 0));
        clients[1].Say(new RematchDeclinePacket());
        foreach (var (friend, isAsked) in new[] { (clients[1], false), (clients[2], true) })
        {
            var game = friend.Game!;
            world_.Cut(friend);
            var back = world_.Connect(friend.Pid);
            back.ComeBack(game);
            Assert.Equal(isAsked, back.Heard.OfType<RematchRequestAckPacket>().Any());
            Assert.Equal(RematchStatus.ACCEPT, back.Game!.GetPlayerById(clients[0].Pid)!.RematchStatus);
        }
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(0, true)]
    [InlineData(1, true)]
    public void An_offer_to_play_again_is_over_when_one_of_the_two_calls_it_off_or_goes(int who, bool goes)
    {
        var clients = Start();
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        clients[0].Say(new RematchRequestPacket(clients[0].Game!.RoomId, 0));
        if (goes) clients[who].Leave();
        else clients[who].Say(new RematchDeclinePacket());
        Assert.Equal(clients[who].Pid, clients[1 - who].Last<RematchDeclineAckPacket>().Pid);
        clients[1].Say(new RematchAcceptPacket());
        world_.PassUntil(() => world_.Server.TableCount == 0);
        Assert.All(clients, client => Assert.Equal(1, world_.Players.Find(client.Pid)!.GamesPlayed));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_goes_on_to_the_next_game_is_not_waited_for_at_the_last_table(bool isAsked)
    {
        var clients = Start();
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        var (asking, going, room) = (clients[0], clients[1], clients[0].Game!.RoomId);
        if (isAsked) asking.Say(new RematchRequestPacket(room, 0));
        world_.Cut(going);
        going = world_.Connect(going.Pid);
        going.Say(new RoomJoinPacket(going.Pid, "", going.Receipt, (int)RuleType.CLASSIC, (int)GameType.TYPE_1v1, skipRoomId: room, betAmount: 100));
        if (!isAsked) asking.Say(new RematchRequestPacket(room, 0));
        Assert.Equal(going.Pid, asking.Last<RematchDeclineAckPacket>().Pid);
        world_.PassUntil(() => going.Game!.IsActive());
        Assert.NotEqual(room, going.Game!.RoomId);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_table_of_friends_whose_host_goes_after_the_game_is_left_to_one_of_them(bool hasAsked)
    {
        var clients = PlayAmongFriends(3);

        if (hasAsked) clients[0].Say(new RematchRequestPacket(clients[0].Game!.RoomId, 0));
        clients[0].Leave();
        if (!hasAsked) clients[1].Say(new RematchRequestPacket(clients[1].Game!.RoomId, 0));
        // Somebody new sees those who answer later, and is seen by them.
        var newcomer = world_.NewPlayer();
        newcomer.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, clients[1].Game!.RoomId);
        foreach (var friend in clients[1..]) friend.Say(new RematchAcceptPacket());
        Assert.All([newcomer, .. clients[1..]], friend => Assert.Equal((clients[1].Pid, 3), (friend.Game!.HostPid, friend.Game.GetSeatedPlayers())));
        clients[1].Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => clients[2].Game!.IsActive());
    }

    [Theory]
    [InlineData("leaves")]
    [InlineData("declines")]
    [InlineData("says nothing")]
    public void Friends_who_want_to_play_again_do_without_who_does_not(string other)
    {
        var clients = PlayAmongFriends(4);
        clients[0].Say(new RematchRequestPacket(clients[0].Game!.RoomId, 0));
        if (other == "leaves") clients[3].Say(new RematchAcceptPacket());
        // The host's part is for the next of them, until they don't want it.
        clients[0].Leave();
        if (other == "declines") clients[1].Say(new RematchDeclinePacket());
        foreach (var friend in clients[2..]) friend.Say(new RematchAcceptPacket());
        if (other == "leaves") clients[3].Leave();
        world_.PassUntil(() => clients[2].Game!.HostPid == clients[2].Pid);
        // The old host may still come, and waits for them.
        Assert.Equal(clients[2].Pid, clients[1].Game!.HostPid);
        var answers = clients[2].Game!;
        Assert.Equal((RematchStatus.REJECT, RematchStatus.ACCEPT), (answers.GetPlayerById(clients[0].Pid)!.RematchStatus, clients[2].Me.RematchStatus));
        if (other == "leaves") clients[1].Say(new RematchAcceptPacket());
        clients[2].Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => clients[2].Game!.IsActive());
        Assert.Equal(2, clients[2].Game!.GetSeatedPlayers());
    }

    [Fact]
    public void Players_can_like_each_other_once_when_the_game_is_over()
    {
        var clients = Start();
        void Like(int from, string pid) => clients[from].Say(new PlayerGamePlayLikeActionPacket(pid));
        Like(0, clients[1].Pid);
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        Assert.Empty(clients[1].Heard.OfType<GameResultSocialUpdatePacket>());
        foreach (var pid in new[] { clients[1].Pid, clients[1].Pid, clients[0].Pid, "nobody" }) Like(0, pid);
        Assert.Equal((clients[1].Pid, 1), Assert.Single(clients[1].Heard.OfType<GameResultSocialUpdatePacket>()) is var like ? (like.Pid, like.Likes) : default);
    }

    [Fact]
    public void Nobody_plays_for_another_prize_than_they_have_read()
    {
        ScriptedClient Join(GameType type, string read)
        {
            var player = world_.NewPlayer();
            world_.Say(player, new RoomJoinPacket(player.Pid, "", player.Receipt, (int)RuleType.CLASSIC, (int)type, betAmount: 100,
                featurePayloadData: read.Length > 0 ? $$"""{"prize":{{read}}}""" : "").ToText());
            return player;
        }
        void Offer(string prize) => world_.SetContent("bets", $$"""{ "bets": { "1": { "1": [[100, {{prize}}]], "3": [[100, 2.4]] } } }""");
        Offer("1.9");
        var before = Join(GameType.TYPE_1v1, """{"first":1.9}""");
        Offer("1.1");
        // A table that waits for others pays what it did as it was opened.
        var (late, other, unsaid) = (Join(GameType.TYPE_1v1, """{"first":1.9}"""), Join(GameType.TYPE_1v1, """{"first":1.1}"""), Join(GameType.TYPE_1v1, ""));
        Assert.Equal(before.Game!.RoomId, late.Game!.RoomId);
        Assert.Equal(other.Game!.RoomId, unsaid.Game!.RoomId);
        Assert.NotEqual(before.Game.RoomId, other.Game.RoomId);
        // Clients keep seven digits.
        Offer("1.3333333333");
        Assert.NotNull(Join(GameType.TYPE_1v1, """{"first":1.333333}""").Game);

        foreach (var (type, read) in new[] { (GameType.TYPE_1v1, """{"first":1.9}"""), (GameType.TYPE_4p, """{"first":2.4,"second":99}""") })
        {
            var refused = Join(type, read).Last<ForceKickPacket>();
            Assert.Equal((true, ForceKickFlows.PrizeChanged), (refused.InvalidBet, refused.flowId));
        }
    }

    [Fact]
    public void Only_who_proves_who_they_are_and_can_pay_gets_a_seat()
    {
        var (player, poor) = (world_.NewPlayer(), world_.NewPlayer(99));
        world_.Say(player, new RoomJoinPacket(poor.Pid, "", "forged", 1, 1, betAmount: 100).ToText());
        Assert.True(player.Last<ForceKickPacket>().RetryReceipt);
        player.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 101);
        Assert.True(player.Last<ForceKickPacket>().InvalidBet);
        poor.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        Assert.True(poor.Last<ForceKickPacket>().InvalidBet);
        player.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100, "no such room");
        Assert.IsType<RejoinPacket>(player.Heard[^1]);
        Assert.Equal(0, world_.Server.TableCount);
    }

    [Fact]
    public void Who_begins_another_game_gives_up_the_one_before_also_with_a_second_window()
    {
        var clients = Start();
        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        var elsewhere = world_.Connect(clients[0].Pid);
        elsewhere.Join(RuleType.CLASSIC, GameType.TYPE_4p, 100);
        Assert.Equal(2, world_.Server.TableCount);
        clients[0].Say(new RematchRequestPacket(clients[0].Game!.RoomId, 0));
        Assert.Equal(1, world_.Server.TableCount);
    }

    [Fact]
    public void Who_leaves_a_table_and_joins_one_at_the_same_moment_sits_at_one()
    {
        var first = world_.NewPlayer();
        var second = world_.Connect(first.Pid);
        first.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world_.AtOnce(() =>
        {
            first.Leave();
            second.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        });
        first.Join(RuleType.BOLT, GameType.TYPE_1v1, 100);
        Assert.Equal(1, world_.Server.TableCount);
        Assert.Null(second.Game);
        world_.PassUntil(() => first.Game!.IsActive());
        Assert.Equal(4900, world_.CoinsOf(first));
    }

    [Fact]
    public void A_seat_is_kept_for_half_a_minute_from_the_last_cut()
    {
        var host = world_.NewPlayer();
        host.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100);
        var start = world_.Time.MillisecondsNow;
        world_.Cut(host);
        world_.Time.After(20_000, () =>
        {
            var again = world_.Connect(host.Pid);
            again.ComeBack(host.Game!);
            world_.Cut(again);
        });
        world_.PassUntil(() => world_.Server.TableCount == 0);
        Assert.Equal(50_000, world_.Time.MillisecondsNow - start);
    }

    /// <summary>The router may say that somebody is in the lobby when they have already sat down at a table.</summary>
    [Theory]
    [InlineData("friends", "has no line", false)]
    [InlineData("friends", "loses the line", false)]
    [InlineData("friends", "says nothing", false)]
    [InlineData("friends", "plays", true)]
    [InlineData("friends", "plays and loses the line", true)]
    [InlineData("strangers", "has no line", true)]
    [InlineData("strangers", "says nothing", false)]
    [InlineData("strangers", "plays", true)]
    [InlineData("a running game", "has no line", true)]
    public void Who_is_in_the_lobby_and_has_no_line_to_the_table_any_more_has_left_it(string table, string line, bool keepsSeat)
    {
        var (host, friend) = (world_.NewPlayer(), world_.NewPlayer());
        var type = table == "friends" ? GameType.TYPE_PRIVATE : table == "strangers" ? GameType.TYPE_4p : GameType.TYPE_1v1;
        host.Join(RuleType.CLASSIC, type, 100);
        friend.Join(RuleType.CLASSIC, type, 100, host.Game!.RoomId);
        if (type == GameType.TYPE_1v1) world_.PassUntil(() => friend.Game!.IsActive());
        if (line == "has no line") world_.Cut(friend);
        world_.Server.OnInLobby(friend.Pid);
        if (line.StartsWith("plays")) friend.Say(new HeartbeatClientAckPacket());
        if (line.EndsWith("loses the line")) world_.Cut(friend);
        world_.Time.Pass(line == "says nothing" || keepsSeat ? 3000 : 0);
        Assert.Equal(keepsSeat, world_.Server.FindTableOf(friend.Pid) != null);
    }

    [Fact]
    public void Nobody_who_has_gone_keeps_a_table_open()
    {
        var (host, friend) = (world_.NewPlayer(), world_.NewPlayer());
        host.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100);
        friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, host.Game!.RoomId);
        host.Say(new GameStartActionPacket(false, 0));
        world_.PassUntil(() => friend.Game!.IsActive());
        world_.Cut(friend);
        world_.PassUntil(() => host.Game.IsGameOver);
        host.Say(new RematchRequestPacket(host.Game.RoomId, 0));
        host.Leave();
        while (world_.Time.RunNext()) { }
        Assert.Equal(0, world_.Server.TableCount);
    }

    [Fact]
    public void An_account_that_is_deleted_during_a_game_ends_it_for_nobody_else()
    {
        var clients = Start();
        world_.Players.Delete(clients[0].Pid);
        world_.PassUntil(() => clients[1].Game!.IsGameOver);
        Assert.Equal(1, world_.Players.Find(clients[1].Pid)!.GamesPlayed);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Nonsense_spoils_no_game(int seed)
    {
        var clients = Start(type: GameType.TYPE_4p, people: 4);
        var others = Start(people: 2);
        var random = new Random(seed);
        var nonsense = new Nonsense(random,
            [.. clients.Select(client => client.Pid), clients[0].Game!.RoomId, others[0].Game!.RoomId, clients[0].Game!.SessionKey]);
        world_.PassUntil(() =>
        {
            // Whoever leaves can't go on.
            if (nonsense.Next() is var text && !text.StartsWith($$"""{"MI":"{{ClosePacket.Id}}""")) world_.Say(clients[3], text);
            return clients.Take(3).Concat(others).All(client => client.Game!.IsGameOver);
        });
        Assert.Single(clients.Take(3).Select(client => client.Board).Distinct());
        // Of the bets the house keeps its share, whoever has won.
        var levels = clients.Concat(others).SelectMany(client => client.Heard).OfType<LevelUpdatePacket>().Sum(level => level.LC);
        Assert.Equal(4 * 5000 - 20 + 2 * 5000 - 10 + levels, world_.CoinsOf([.. clients, .. others]));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void Partners_sit_opposite_each_other_also_when_somebody_has_left_before_the_game(int leaves)
    {
        var clients = Enumerable.Range(0, 5).Select(_ => world_.NewPlayer()).ToList();
        foreach (var client in clients.Take(3)) client.Join(RuleType.CLASSIC, GameType.TYPE_2v2, 100);
        clients[leaves].Leave();
        foreach (var client in clients.Skip(3)) client.Join(RuleType.CLASSIC, GameType.TYPE_2v2, 100);
        clients.RemoveAt(leaves);
        world_.PassUntil(() => clients.TrueForAll(client => client.Game!.IsActive()));
        Assert.Single(clients.Select(client => client.Game!.RoomId).Distinct());
        Assert.All(clients, client => Assert.Equal(client.Me.TeamId, clients.Single(other => other.Me.Index == (client.Me.Index + 2) % 4).Me.TeamId));
    }
}
