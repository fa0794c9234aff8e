namespace Duzu.Backend.Games;

// After the result. Two who played each other, or with each other, may ask for another game; at a private table the host asks all.
public sealed partial class GameTable
{
    private const long ThinkBeforeRematch = 1500;

    private long rematchEnds_;
    private string rematchHost_ = "";
    private BaseSimulationRoom? finished_;

    /// <summary>The room of the game whose result people read, also while they agree on another one.</summary>
    internal BaseSimulationRoom ResultRoom => State is RoomState.REMATCH or RoomState.INACTIVE ? finished_ ?? room_ : room_;

    /// <summary>Milliseconds in which another game can still be asked for, or agreed to.</summary>
    internal long RematchTimeLeft => Math.Max(0, rematchEnds_ - thread_.MillisecondsNow);
    private void WaitForRematch(long time) => rematchEnds_ = thread_.MillisecondsNow + time;

    private void WaitForAnswers()
    {
        WaitForRematch(Settings.RematchTime);
        Plan(Settings.RematchTime, () => EndRematch("timeout_decline"));
    }

    /// <summary>Whether another game is offered: not to somebody whose friends have gone, nor when one of the players has blocked another.</summary>
    internal bool OffersRematch => !Kind.IsTutorial && (Kind.HasCode ? guests_.Count >= Partners : Kind.Type == GameType.TYPE_1v1)
        && !guests_.Keys.Any(pid => server_.Friends.ApartFrom(pid).Overlaps(guests_.Keys));

    private void AskForRematch(Guest guest, bool wantsVoices)
    {
        if (State == RoomState.REMATCH)
        {
            AnswerRematch(guest, true);
            return;
        }
        if (State != RoomState.WAITING_FOR_REMATCH || Kind.IsPrivate && guest.Player.Pid != HostPid) return;
        var away = Kind is { IsTutorial: false, HasCode: false, Type: GameType.TYPE_1v1 }
            ? Array.Find(players_, player => !player.IsABot && !guests_.ContainsKey(player.Pid))
            : null;
        var gone = away != null && !server_.Friends.AreApart(guest.Player.Pid, away.Pid) && server_.CanBeCalled(away.Pid) ? away : null;
        var others = players_.Where(player => player.IsABot || guests_.ContainsKey(player.Pid) || player == gone).ToArray();
        if (others.Length < 2 || !OffersRematch)
        {
            // Who can't be asked any more has said no by going.
            if (away != null) messenger_.SendRematchDeclined(away.Pid, "");
            else messenger_.SendNoRematch(guest.Seat);
            return;
        }
        State = RoomState.REMATCH;
        if (Kind.IsPrivate || gone != null) server_.OpenDoor(this, guests_.Values.Select(other => other.Place), gone?.Pid ?? "");
        games_++;
        settled_.Clear();
        forfeits_.Clear();
        likes_.Clear();
        WaitForAnswers();
        rematchHost_ = guest.Player.Pid;
        messenger_.PlayAgain(guest.Player.Pid, wantsVoices);
        messenger_.SendRematchBegins(others);
        (finished_, room_) = (room_, OpenRoom());
        AnswerRematch(guest, true);
        foreach (var other in guests_.Values)
        {
            other.HasDeclined = false;
            if (other != guest) messenger_.SendRematchRequest(other.Seat, guest.Player);
            if (other.Line == null) WaitFor(other);
        }
        if (gone != null)
            server_.Call(gone.Pid, new()
            {
                isRematch = true, friendPid = guest.Player.Pid, senderName = guest.Player.Name, senderAvatar = guest.Player.Avatar,
                roomId = Id, rule_type = (int)Kind.Rule, gameType = (int)Kind.Type, betAmount = Kind.Bet,
            }, Settings.RematchTime);
        if (!Kind.HasCode && others.Any(player => player.IsABot)) After(ThinkBeforeRematch, AcceptAsComputer);
    }

    /// <summary>
    /// Asks a player who comes back whether to play again, when the others were asked meanwhile. At a private table the time to answer begins anew.
    /// </summary>
    private void AskAgain(Guest guest)
    {
        if (State != RoomState.REMATCH || guest.HasDeclined || room_.State.Players.ContainsKey(guest.Player.Pid)) return;
        if (Kind.IsPrivate) WaitForAnswers();
        if (guests_.TryGetValue(rematchHost_, out var host)) messenger_.SendRematchRequest(guest.Seat, host.Player);
    }

    private void AcceptAsComputer()
    {
        if (State != RoomState.REMATCH) return;
        AddComputerPlayer();
        StartRematchWhenReady();
    }

    private void AnswerRematch(Guest guest, bool accepts)
    {
        // The no was on its way as the other one agreed.
        if (State == RoomState.COUNTDOWN && games_ > 0 && !Kind.IsPrivate && !accepts)
        {
            Dismiss(guest);
            Leave(guest.Player.Pid);
            return;
        }
        // While the host's countdown runs, a free seat can still be taken.
        if (State != RoomState.REMATCH && !(State == RoomState.COUNTDOWN && Kind.IsPrivate && Seated < Kind.Seats)) return;
        var hasAccepted = room_.State.Players.ContainsKey(guest.Player.Pid);
        guest.HasDeclined = !accepts;
        if (!accepts && !(hasAccepted && Kind.IsPrivate)) Decline(guest.Player.Pid);
        if (!accepts || hasAccepted) return;
        guest.Place = server_.Renew(guest.Place);
        guest.Seat = room_.CreateNewPlayer(guest.Player.Pid, guest.Player.Name);
        SetBet(FindBet(guest.Player.Pid));
        room_.AddUser(guest.Seat);
        // At the result they may have put something on.
        ChangeLooks(guest.Player.Pid, server_.LooksOf(guest.Player.Pid));
        if (State == RoomState.COUNTDOWN) messenger_.SendCountdown(Settings.Countdown, [guest.Seat]);
        else StartRematchWhenReady();
    }

    /// <summary>
    /// Tells that a player won't play again, as they have said no, taken back their own offer, or left. Without them the others can only play at a private
    /// table.
    /// </summary>
    private void Decline(string pid)
    {
        messenger_.SendRematchDeclined(pid, "");
        if (!Kind.IsPrivate) EndRematch(null);
    }

    /// <summary>The next host: a player of the next game if there is one, and otherwise rather somebody who hasn't said no.</summary>
    private string FindHost() =>
        guests_.Keys.OrderBy(pid => room_.State.Players.ContainsKey(pid) ? 0 : guests_[pid].HasDeclined ? 2 : 1).FirstOrDefault("");

    /// <summary>
    /// Replaces a host who has declined another game, or hasn't answered in time: friends who want to play again don't wait for them. Called after any work.
    /// </summary>
    private void ReplaceHost()
    {
        if (!Kind.IsPrivate || State != RoomState.REMATCH || Seated == 0 || room_.State.Players.ContainsKey(HostPid)
            || !guests_.TryGetValue(HostPid, out var host) || !host.HasDeclined && RematchTimeLeft > 0)
            return;
        HostPid = FindHost();
        messenger_.SendNewHost(host.Player.Pid);
    }

    private void StartRematchWhenReady()
    {
        if (Kind.WithFriend && Seated == Partners) AddComputerPlayers(Partners);
        else if (!Kind.IsPrivate && Seated == Kind.Seats) CountDown();
    }

    /// <summary>Ends the offer of another game.</summary>
    /// <param name="reason">Tells the players why somebody else hasn't accepted; null when they know.</param>
    private void EndRematch(string? reason)
    {
        if (reason != null)
            foreach (var guest in guests_.Values.Where(guest => !room_.State.Players.ContainsKey(guest.Player.Pid)).ToArray())
                messenger_.SendRematchDeclined(guest.Player.Pid, reason);
        if (Called.Length > 0 && !guests_.ContainsKey(Called) && reason != null) messenger_.SendRematchDeclined(Called, reason);
        // A private table's host can still begin with whoever has come.
        if (Kind.IsPrivate) return;
        foreach (var guest in guests_.Values) server_.Release(guest.Place);
        State = RoomState.INACTIVE;
        Plan(Settings.KeepAfterEnd, Close);
    }
}
