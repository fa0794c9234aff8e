/*
 * Turns the state of cups into what players are told: update packets when something changes or a
 * player is back, a page with the coming cups and the player's own draw, and the events that go
 * with the login. StandingOf reduces a cup to one bracket name and one state for a player; packets
 * and login both build on it, so they name brackets alike. TellChange needs the standing from
 * before a change and works out the new one itself. Prizes come from the player's stored
 * TournamentPrizes, not from the cup.
 */
namespace Duzu.Backend.Tournaments;

// What clients hear of it.
public sealed partial class Tournaments
{
    /// <summary>The name for a cup's match that is still to be drawn: whoever waits for it is checked in for it, and warned of other games.</summary>
    private static string NextOf(Cup cup) => cup.id + "-next";

    /// <summary>The match that the player has to know of: the next one, as soon as they only wait for it.</summary>
    private static (string Bracket, ZederuUserMatchState State) StandingOf(Cup cup, string pid)
    {
        var match = cup.MatchOf(pid);
        // A player waits when they have checked in and have no match yet, or when their last match
        // is over and RankOf still gives 0: they won it and the cup goes on. While a cup isn't
        // over, a player without a match must be among its players, as Find would otherwise give
        // -1 as the index.
        var isWaiting = !cup.isOver
            && (match == null ? cup.players[cup.Find(pid)].isCheckedIn : match.stage == CupMatchStage.Over && cup.RankOf(pid) == 0);
        return isWaiting ? (NextOf(cup), ZederuUserMatchState.MATCH_CHECKED_IN) : (match?.id ?? "", StateOf(cup, pid, match));
    }

    /// <summary>
    /// Without a match the state is NONE. During check-in the player's own flag decides; once the
    /// match is live it's whether their side has come to the table.
    /// </summary>
    private static ZederuUserMatchState StateOf(Cup cup, string pid, CupMatch? match) => match?.stage switch
    {
        CupMatchStage.CheckIn => cup.players[cup.Find(pid)].isCheckedIn ? ZederuUserMatchState.MATCH_CHECKED_IN : ZederuUserMatchState.MATCH_CHECK_IN_OPEN,
        CupMatchStage.Live => match.came[cup.SideOf(match, pid)] ? ZederuUserMatchState.MATCH_IN_GAME_TOASTER_ACCEPTED : ZederuUserMatchState.MATCH_LIVE,
        CupMatchStage.Over => ZederuUserMatchState.MATCH_FINISHED,
        _ => ZederuUserMatchState.NONE,
    };

    /// <summary>
    /// The standing before has to be taken before the cup is changed, as the cup itself keeps no
    /// trace of it.
    /// </summary>
    private void TellChange(Cup cup, string pid, (string Bracket, ZederuUserMatchState State) before)
    {
        var now = StandingOf(cup, pid);
        if (now == before) return;
        // A bracket is closed before the next is told. Whoever wins "c-1-2" moves to "c-next": the
        // first is finished, then they are checked in for the second. When "c-2-1" is drawn,
        // "c-next" is finished in turn. An empty bracket was never told, so there is nothing to
        // close.
        if (before.Bracket.Length > 0 && (now.Bracket != before.Bracket || now.State == ZederuUserMatchState.MATCH_FINISHED))
            Tell(pid, ZederuUpdateType.MATCH_FINISHED, cup.id, before.Bracket);
        TellStanding(cup, pid);
    }

    /// <summary>Tells the player what they have to know of the match to come.</summary>
    private void TellStanding(Cup cup, string pid)
    {
        // Only three states are told here. A player at the table, one whose match is finished and
        // one with no match get no packet.
        var (bracket, state) = StandingOf(cup, pid);
        if (state == ZederuUserMatchState.MATCH_CHECK_IN_OPEN) Tell(pid, ZederuUpdateType.MATCH_CHECK_IN_OPENED, cup.id, bracket);
        else if (state == ZederuUserMatchState.MATCH_CHECKED_IN) Tell(pid, ZederuUpdateType.PLAYER_CHECKED_IN_FOR_MATCH, cup.id, bracket);
        else if (state == ZederuUserMatchState.MATCH_LIVE)
            Tell(pid, ZederuUpdateType.MATCH_LIVE, cup.id, bracket, cup.MatchOf(pid)!.until - Now, (int)RowOf(cup).Rule, (int)GameType.TYPE_1v1, 0);
    }

    private void TellCheckedIn(Cup cup, string pid)
    {
        // Before the cup begins, checking in counts for the event as well as for the first match;
        // in later rounds it counts for the match alone.
        if (!cup.hasBegun) Tell(pid, ZederuUpdateType.EVENT_CHECKED_IN, cup.id);
        TellStanding(cup, pid);
    }

    /// <summary>
    /// Tells a player who is there again how their cup stands, as nobody has heard what was said over a line that was cut. It's done as a change: otherwise
    /// they could check in meanwhile, and hear afterwards how it stood before.
    /// </summary>
    public void TellAnew(string pid) => database.Change(() =>
    {
        // The next look tells all who are there.
        if (WasAway) return;
        var state = states.Read<TournamentPrizes>(pid);
        if (Find(state.last) is { } cup && cup.Find(pid) is >= 0 and var number)
        {
            var over = cup.matches.Where(match => match.stage == CupMatchStage.Over && match.sides.Contains(number)).Select(match => match.id);
            // Every match of the player that is over is closed again. The waiting name is closed
            // too, unless they are waiting right now: TellStanding is about to tell them that they
            // are checked in under that very name.
            foreach (var bracket in StandingOf(cup, pid).Bracket == NextOf(cup) ? over : over.Append(NextOf(cup)))
                Tell(pid, ZederuUpdateType.MATCH_FINISHED, cup.id, bracket);
            if (IsCheckInOpen(cup) && !cup.players[number].isCheckedIn) Tell(pid, ZederuUpdateType.EVENT_CHECK_IN_OPENED, cup.id);
            TellStanding(cup, pid);
        }
        // Prizes are told even when the player's last cup can't be found any more.
        foreach (var (id, prize) in state.prizes) Tell(pid, ZederuUpdateType.REWARD_PENDING, id, prize.rank, prize.reward);
    });

    /// <summary>
    /// The fields are untyped and go out in the order given, so the compiler won't notice a wrong
    /// order or type. Callers put the cup's id first.
    /// </summary>
    private void Tell(string pid, ZederuUpdateType type, params object[] fields) =>
        routers.Tell(pid, new StatusUpdatePacket { TournamentUpdates = { ZederuUpdatePacket.Write(type, fields) } });

    // On the platform's page

    private TournamentCup CupOf(Cup cup, string pid)
    {
        var (plan, row, start) = (PlanOf(cup), RowOf(cup), DateTimeOffset.FromUnixTimeMilliseconds(cup.startsAt));
        // Milliseconds from now, below 0 once the time has passed.
        long Until(DateTimeOffset time) => (long)(time - Time).TotalMilliseconds;
        return new()
        {
            id = cup.id, name = row.Name, picture = row.Picture, price = row.Price, prize = row.Prizes[0].Coins,
            opensIn = Until(start.AddMinutes(-row.OpenMinutes)), startsIn = Until(start),
            checkInIn = Until(start.AddSeconds(-plan.FirstCheckIn)), players = cup.players.Count, places = plan.Players, isEntered = cup.Find(pid) >= 0,
            isCheckedIn = cup.players.Find(player => player.pid == pid)?.isCheckedIn == true,
        };
    }

    public TournamentPage PageOf(string pid)
    {
        // The player's own draw is left out when their last cup is gone, when they are no longer
        // in it, as happens to those who hadn't checked in at its start, or when it's long over
        // with no prize waiting.
        var (mine, all) = (Find(states.Read<TournamentPrizes>(pid).last), All);
        return new()
        {
            cups = [.. Plan.Cups.Select(row => FindNext(row, pid, all)).OrderBy(cup => cup.startsAt).Select(cup => CupOf(cup, pid))],
            mine = mine == null || mine.Find(pid) < 0 || IsPast(mine, pid) ? null : TreeOf(mine, pid),
        };
    }

    /// <summary>Whether a cup has been over for so long that the next one is shown in its place.</summary>
    private bool IsPast(Cup cup, string pid) =>
        cup.isOver && cup.matches.Count > 0 && cup.matches[^1].until + LooksBack < Now && !states.Read<TournamentPrizes>(pid).prizes.ContainsKey(cup.id);

    private TournamentTree TreeOf(Cup cup, string pid)
    {
        // Before the first draw there is no match, so the time left runs to the start of the cup.
        var match = cup.MatchOf(pid);
        return new()
        {
            cup = CupOf(cup, pid),
            players = [.. cup.players.Select(player => new TournamentPlayer { pid = player.pid, name = player.name, avatar = player.avatar })],
            matches = [.. cup.matches.Select(one => new TournamentMatch { round = one.round, one = one.sides[0], other = one.sides[1], winner = one.winner })],
            bracketId = match?.id ?? "", state = StateOf(cup, pid, match), left = Math.Max(0, (match?.until ?? cup.startsAt) - Now),
            rank = cup.hasBegun ? cup.RankOf(pid) : 0,
            reward = states.Read<TournamentPrizes>(pid).prizes.GetValueOrDefault(cup.id)?.reward ?? JSONNode.None,
        };
    }

    // With the login

    public ZederuDTO EventsOf(string pid, int known)
    {
        var all = All;
        // Cups that are over are left out here; they come back below only while a prize is stored
        // for them.
        var events = all.Where(cup => !cup.isOver && cup.Find(pid) >= 0).ToDictionary(cup => cup.id, cup => new EventInfo
        {
            UserState = cup.players[cup.Find(pid)].isCheckedIn ? ZederuUserEventState.CHECKED_IN_FOR_EVENT : ZederuUserEventState.REGISTERED_FOR_EVENT,
            EventState = cup.hasBegun ? ZederuEventState.LIVE : IsCheckInOpen(cup) ? ZederuEventState.CHECK_IN_OPEN : ZederuEventState.REGISTRATION_OPEN,
            Matches = StandingOf(cup, pid) is { Bracket.Length: > 0 } standing ? new()
            {
                [standing.Bracket] = new()
                {
                    UserState = standing.State, remainingTime = Math.Max(0, (cup.MatchOf(pid)?.until ?? 0) - Now),
                    MatchMetadata = new() { RuleType = (int)RowOf(cup).Rule, BetAmount = 0 },
                },
            } : [],
        });
        // Setting by id replaces an entry for the same cup, where adding would throw.
        foreach (var (id, prize) in states.Read<TournamentPrizes>(pid).prizes)
            events[id] = new()
            {
                UserState = ZederuUserEventState.CHECKED_IN_FOR_EVENT, EventState = ZederuEventState.FINISHED, Rank = prize.rank,
                Rewards = prize.reward,
            };
        return new()
        {
            jwt = "", eventInfos = events, scheduledTournaments = Scheduled(known),
            ownCup = all.Find(cup => IsIn(cup, pid)) is { } own ? RowOf(own).Name : "",
        };
    }

    /// <summary>The next cup of each name, as long as none of that name can be entered.</summary>
    private ScheduledTournaments Scheduled(int known)
    {
        var coming = JSONNode.Object();
        // Names count here, not ids: one open cup hides all plans of its name. With a cup every 60
        // minutes from 12:00 that opens 20 minutes ahead, at 12:30 NextAt gives 1, which starts at
        // 13:00 and opens at 12:40, so it's listed; from 12:40 it isn't.
        var open = Plan.Cups.Where(plan => plan.OpeningOf(plan.NextAt(Time)) <= Time).Select(plan => plan.Name).ToHashSet();
        foreach (var plan in Plan.Cups.Where(plan => !open.Contains(plan.Name)))
        {
            var number = plan.NextAt(Time);
            var (cup, date) = (coming[plan.IdOf(number)] = JSONNode.Object(), JSONNode.Object());
            (date["from"], date["to"]) = (plan.OpeningOf(number).ToUnixTimeMilliseconds(), plan.StartOf(number).ToUnixTimeMilliseconds());
            (cup["name"], cup["date"]) = (plan.Name, date);
        }
        // The version comes from the finished text, so it has to be taken after the loop. A client
        // that already knows this version gets no list, only the number.
        var version = DocumentVersion.Number($"{coming}");
        return new() { version = version, upcomingTournaments = version == known ? JSONNode.None : coming };
    }
}
