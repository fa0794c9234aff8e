using System.Security.Cryptography;

namespace Duzu.Backend.Games;

// From the first player to the first turn: people, then the computer for the seats that stay empty, then the countdown.
public sealed partial class GameTable
{
    /// <summary>Milliseconds for which a seat is kept for somebody whose link is cut before the game.</summary>
    private const long KeepSeat = 30_000;
    /// <summary>Milliseconds in which a link has to answer when its player is said to be in the lobby: fewer than the countdown to a game has.</summary>
    private const long LongestAnswer = 2500;
    /// <summary>Milliseconds between two looks whether all links have answered.</summary>
    private const long Glance = 100;
    private const int Partners = 2;

    private readonly string[] names_;
    /// <summary>The wait for the table's next step.</summary>
    private IDisposable? stage_;
    /// <summary>The players who sat here when the game began, also those who have left since.</summary>
    private LocalGamePlayer[] players_ = [];

    private int Seated => room_.State.SeatedPlayers.Count;

    /// <summary>Lets a player in.</summary>
    /// <returns>False when the table has begun or closed, or the player has given up the place, in the meantime.</returns>
    internal bool Enter(GameLine line, Player player, Reservation place, RoomJoinPacketParams join)
    {
        if (!server_.IsHeld(place)) return false;
        if (guests_.TryGetValue(player.Pid, out var known))
        {
            if (known.Place != place) server_.Release(known.Place);
            known.Place = place;
            Attach<RoomJoinAckPacket>(known, line);
            return true;
        }
        if (isGone_ || !IsOpen && State != RoomState.COUNTDOWN && !(State == RoomState.REMATCH && Called == player.Pid) || Seated >= Kind.Seats)
        {
            server_.Release(place);
            return false;
        }
        line.Table = this;
        var seat = room_.CreateNewPlayer(player.Pid, player.Name);
        guests_[player.Pid] = new(player, server_.LooksOf(player.Pid), place, seat, RandomNumberGenerator.GetHexString(32, lowercase: true), join)
        {
            Line = line,
        };
        SetBet(FindBet(player.Pid));
        room_.AddUser(seat);
        TellWhatWasSaid(seat);
        if (State == RoomState.COUNTDOWN || Kind.IsPrivate) return true;
        if (Kind.IsTutorial || Kind.Match?.Computer.Length > 0 || Seated == PlacesForPeople) CallComputerPlayers();
        else if (Kind.Match != null) Plan(Math.Max(0, Kind.Match.Until - ServerTime.Now.ToUnixTimeMilliseconds()), EndWaiting);
        else if (Kind.WithFriend) return true;
        else if (guests_.Count == 1) Plan(Settings.WaitForPeople, CallComputerPlayers);
        return true;
    }

    /// <summary>
    /// The bet. At a private table it's one that everybody in the game and the newcomer can pay: the host's choice, the highest below it, or 0 when there is
    /// none.
    /// </summary>
    internal long FindBet(string newcomer = "")
    {
        if (!Kind.IsPrivate) return Kind.Bet;
        var most = guests_.Keys.Where(pid => pid == newcomer || room_.State.Players.ContainsKey(pid))
            .Select(pid => server_.Players.Find(pid)?.Coins ?? 0).DefaultIfEmpty(Asked.Bet).Min();
        return most >= Asked.Bet ? Asked.Bet : server_.Offer.FindBet(Kind.Rule, Kind.Type, most);
    }

    /// <summary>Sets the bet. Once the countdown runs it only goes down: nobody pays more than they have agreed to.</summary>
    private void SetBet(long bet)
    {
        if (bet == Kind.Bet || State == RoomState.COUNTDOWN && bet > Kind.Bet) return;
        Kind = Kind with { Bet = bet, Prize = server_.Offer.FindPrize(Kind.Rule, Kind.Type, bet) ?? Kind.Prize };
        prizes_ = new(Kind, Kind.Prize, Settings, Kind.Seats);
    }

    /// <summary>Finds the bet anew, as somebody has gone, or has spent what they would have paid.</summary>
    private void RefreshBet()
    {
        SetBet(FindBet());
        messenger_.SendBet();
    }

    /// <summary>Ends a match to which the other player hasn't come, or from which they have gone before it began.</summary>
    private void EndWaiting()
    {
        foreach (var guest in guests_.Values)
            messenger_.Tell(guest.Player.Pid, new StandupPacket
            {
                RoomId = Id, UserId = guest.Player.Pid, Index = guest.Seat.Index, StandupReason = StandupPacket.NotEnoughPlayers,
            });
        Close();
    }

    private void CallComputerPlayers()
    {
        stage_?.Dispose();
        AddComputerPlayers(server_.CloseDoor(this));
    }

    /// <param name="people">How many people have come or are on the way.</param>
    private void AddComputerPlayers(int people)
    {
        var missing = Kind.Seats - Math.Max(Seated, people + room_.AIManager.BotCount);
        if (missing > 0) AddComputerPlayer();
        if (missing > 1) Plan(Settings.WaitBetweenComputerPlayers, () => AddComputerPlayers(people));
        else CountDown();
    }

    /// <summary>The name of the next computer player. The label comes first: where there is little room, names lose their end.</summary>
    private string NextComputerName => $"{PlayerNames.Computer} {names_[room_.AIManager.TotalBotsCreated % names_.Length]}";
    private void AddComputerPlayer() => room_.AIManager.AddBot(NextComputerName);

    private void CountDown()
    {
        State = RoomState.COUNTDOWN;
        foreach (var guest in guests_.Values) guest.Absence?.Dispose();
        DrawBoard();
        if (Kind.IsTutorial)
        {
            // The client itself counts down, when its board is there.
            Start();
            return;
        }
        messenger_.SendCountdown(Settings.Countdown);
        Plan(Settings.Countdown, () => Start());
    }

    /// <summary>Starts a private table's game, as its host wants; the computer may take some or all of the free seats.</summary>
    private void StartPrivateGame(Guest guest, int computerPlayers)
    {
        if (!Kind.IsPrivate || !IsOpen || guest.Player.Pid != HostPid) return;
        computerPlayers = Math.Clamp(computerPlayers, 0, Kind.Seats - Seated);
        if (Seated + computerPlayers < Kind.FewestPlayers)
        {
            messenger_.SendStartRefused(guest.Seat);
            return;
        }
        server_.CloseDoor(this);
        for (var i = Math.Max(computerPlayers, Kind.FewestSeats - Seated); i > 0; i--) AddComputerPlayer();
        CountDown();
    }

    /// <param name="patience">Milliseconds for which the game still waits for the answer of a player who is said to be in the lobby.</param>
    private void Start(long patience = LongestAnswer)
    {
        if (patience > 0 && guests_.Values.Any(guest => guest.Line?.Doubt != null))
        {
            Plan(Glance, () => Start(patience - Glance));
            return;
        }
        saidBefore_.Clear();
        // Whoever is said to be in the lobby, and hasn't answered by now, has left.
        bool Plays(Guest guest) =>
            room_.State.Players.ContainsKey(guest.Player.Pid) && server_.IsHeld(guest.Place) && guest.Line?.Doubt == null;
        if (!guests_.Values.Any(guest => guest.Line != null && Plays(guest)))
        {
            BreakUp();
            return;
        }
        // Players who have come to play with each other keep their seats while their link is cut, as in a game that has begun.
        var keepsSeats = Kind.HasCode || Kind.Match != null || games_ > 0;
        foreach (var guest in guests_.Values.ToArray())
        {
            if ((guest.Line != null || keepsSeats) && Plays(guest)) continue;
            Dismiss(guest);
            Leave(guest.Player.Pid);
        }
        if (Kind.Match is { Computer: "" } && Seated < Kind.Seats)
        {
            EndWaiting();
            return;
        }
        RefreshBet();
        var poor = server_.Bets.Take(Instance, [.. guests_.Keys], Kind.Bet);
        foreach (var pid in poor)
        {
            Dismiss(guests_[pid]);
            Leave(pid);
        }
        if (isGone_) return;
        while (Seated < Kind.FewestSeats) AddComputerPlayer();
        // Nothing has been taken from anybody when somebody couldn't pay.
        if (poor.Count > 0)
        {
            Start();
            return;
        }

        players_ = [.. SeatedPlayers()];
        pot_ = Kind.Bet * guests_.Count;
        // Friends can't win more than they have put in together.
        prizes_ = Kind.IsPrivate
            ? new(Kind, Math.Min(Kind.Prize, Kind.Mode == GameType.TYPE_2v2 ? guests_.Count / 2.0 : guests_.Count), Settings, guests_.Count)
            : new(Kind, Kind.Prize, Settings, players_.Length);
        State = RoomState.ACTIVE;
        foreach (var guest in guests_.Values)
        {
            guest.Player = server_.Players.Find(guest.Player.Pid) ?? guest.Player;
            guest.HasPlayed = true;
            PreparePerks(guest);
        }
        room_.ProcessMessage("", new GameStartActionPacket(false, 0));
        room_.MaxWinners = Math.Min(Kind.Winners, players_.Length - 1);
    }

    private IEnumerable<LocalGamePlayer> SeatedPlayers()
    {
        for (var seat = 0; seat < SeatMap.Seats; seat++)
            if (room_.State.SeatedPlayers[seat] is { } player) yield return player;
    }

    internal void LoseLine(GameLine line)
    {
        if (!guests_.TryGetValue(line.Pid, out var guest) || guest.Line != line) return;
        guest.Line = null;
        if (line.Doubt != null && MayChargeAbsent) Leave(line.Pid);
        else if (State is RoomState.WAITING_FOR_PLAYERS or RoomState.REMATCH || Kind.IsTutorial) WaitFor(guest);
    }

    /// <summary>Whether players whose lines are cut would pay for the next game here: friends, and those who play again.</summary>
    private bool MayChargeAbsent => CanStillGo && (Kind.HasCode || games_ > 0);

    /// <summary>Whether nobody has paid for the next game yet. A cup's match was entered once, for all rounds.</summary>
    private bool CanStillGo => IsBeforeGame && Kind.Match == null;

    /// <summary>
    /// Frees the seat of a player who is said to be in the lobby: their farewell may have got lost. That news can be older than the seat, so a link that still
    /// answers keeps it.
    /// </summary>
    internal void HearOfLobby(string pid)
    {
        if (!CanStillGo || !guests_.TryGetValue(pid, out var guest)) return;
        if (guest.Line is not { } line)
        {
            if (MayChargeAbsent) Leave(pid);
            return;
        }
        if (line.Doubt != null) return;
        var doubt = line.Doubt = new();
        line.Send(new HeartBeatPacket());
        After(LongestAnswer, () =>
        {
            if (!CanStillGo || guest.Line != line || line.Doubt != doubt) return;
            Dismiss(guest);
            Leave(pid);
        });
    }

    /// <summary>Keeps the seat of a player whose link is cut, for a while. In a game there is no need for it: the computer plays on for them.</summary>
    private void WaitFor(Guest guest) => guest.Absence = After(KeepSeat, () => Leave(guest.Player.Pid));

    internal void Return(GameLine line, string pid, string key)
    {
        if (!guests_.TryGetValue(pid, out var guest) || key != guest.Key)
        {
            line.Send(new ReconnectAckPacket());
            return;
        }
        Attach<ReconnectAckPacket>(guest, line);
    }

    private void Attach<T>(Guest guest, GameLine line) where T : RoomJoinAckPacket, new()
    {
        if (guest.Line is { } other && other != line)
        {
            // A client that has asked twice listens to its later line, whichever of them is heard first.
            var isLate = line.Number < other.Number;
            Dismiss(isLate ? line : other);
            if (isLate) return;
        }
        guest.Absence?.Dispose();
        line.Pid = guest.Player.Pid;
        line.Table = this;
        guest.Line = line;
        // The purse has changed since the game began.
        guest.Player = server_.Players.Find(guest.Player.Pid) ?? guest.Player;
        // A player whose link was cut couldn't tell the table that they have bought free power-ups.
        FreePowerUps(guest);
        messenger_.SendState<T>(guest.Seat);
        TellHeldRoll(guest);
        AskAgain(guest);
        TakeOver(guest);
    }

    /// <summary>Tells the player the roll that they can still take back.</summary>
    private void TellHeldRoll(Guest guest)
    {
        if (IsTurnOf(guest, GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET)) room_.BroadcastSelfRoll(guest.Seat, guest.Seat.PrevDiceRollValue);
    }

    /// <summary>Shows everybody at once what the player has put on.</summary>
    internal void ChangeLooks(string pid, Looks looks)
    {
        if (!guests_.TryGetValue(pid, out var guest)) return;
        guest.Looks = looks;
        messenger_.SendLooks(guest.Seat, looks);
    }

    /// <summary>Frees the place of a player who has taken one at another table, from another window.</summary>
    internal void GiveUp(Reservation place)
    {
        if (guests_.TryGetValue(place.Pid, out var guest) && guest.Place == place)
        {
            Dismiss(guest);
            Leave(place.Pid);
        }
        else
        {
            server_.Release(place);
            if (guests_.Count == 0) Close();
        }
    }

    /// <summary>Lets a player go from the table. In a running game they give up their bet with the seat.</summary>
    internal void Leave(string pid)
    {
        if (!guests_.Remove(pid, out var guest)) return;
        guest.Absence?.Dispose();
        foreach (var feature in Features) feature.Leave(pid);
        if (guest.Line is { } line) line.Table = null;
        persons_[pid] = Person.Of(guest.Player, guest.Looks);
        if (pid == HostPid) HostPid = FindHost();
        server_.Release(guest.Place);
        if (State == RoomState.ACTIVE && Kind.Mode == GameType.TYPE_2v2 && guest.Seat.Index >= 0 && guests_.Count > 0) ReplaceByComputer(guest);
        else
        {
            // The room itself tells when somebody leaves a seat. Whoever came home early, or hasn't agreed to another game, has none; but they may be the host
            // for whom friends wait, and can be invited again.
            if (room_.GetPlayerById(pid) is not { Index: >= 0 } && (Kind.IsPrivate || State == RoomState.WAITING_FOR_REMATCH))
                messenger_.BroadcastUserLeaveMessage(room_, guest.Seat, -1);
            room_.RemoveUser(pid);
        }
        if (IsBeforeGame)
        {
            // The seat is free; now the room forgets the player too, who may come back.
            room_.RemoveUser(pid);
            room_.RemoveUserFromTeam(guest.Seat);
        }
        if (guests_.Count == 0) Close();
        else if (State == RoomState.REMATCH && !Kind.IsPrivate) Decline(pid);
        else if (IsBeforeGame) RefreshBet();
    }

    /// <summary>
    /// Lets the computer take the seat of a player who has left a team, so that nobody plays alone against two. The partner is asked whether to play on.
    /// </summary>
    private void ReplaceByComputer(Guest guest)
    {
        forfeits_.Add(Result(guest.Seat));
        room_.AIManager.TakeSeat(guest.Seat, NextComputerName);
        messenger_.SendReplaced(guest.Player.Pid, guest.Seat);
        if (Kind.IsPrivate) messenger_.SendNewHost(guest.Player.Pid);
        foreach (var partner in guests_.Values)
            if (partner.Seat.TeamId == guest.Seat.TeamId) messenger_.SendReplacementOffer(partner.Seat, Settings.AskPartner);
    }

    private void AnswerReplacement(Guest guest, bool playsOn)
    {
        if (playsOn || State != RoomState.ACTIVE || Kind.Mode != GameType.TYPE_2v2) return;
        Dismiss(guest);
        Leave(guest.Player.Pid);
    }
}
