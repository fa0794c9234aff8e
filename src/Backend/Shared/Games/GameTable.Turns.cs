namespace Duzu.Backend.Games;

// What players do, and what is done for those who don't.
public sealed partial class GameTable
{
    private AbstractLocalKelsa? awaited_;
    private IDisposable? turnTimer_;
    private long turnEnds_;

    /// <summary>Whether the player is taking too long, and the computer makes this move.</summary>
    internal bool IsTimeOut { get; private set; }
    internal long TurnTimeLeft => Math.Max(0, turnEnds_ - thread_.MillisecondsNow);

    /// <summary>Starts the clock of a turn when the room waits for something else than before. Called after any work.</summary>
    private void WatchTurn()
    {
        if (room_.CurrentKelsa == awaited_) return;
        awaited_ = room_.CurrentKelsa;
        turnTimer_?.Dispose();
        if (isGone_ || !room_.IsActive() || room_.State.GetCurrentActiveUser() is not { } player) return;
        var time = room_.State.GameStateEnum == GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION ? room_.GetGameRule().MoveTimer : room_.GetGameRule().DiceTimer;
        turnEnds_ = thread_.MillisecondsNow + time;
        // Whoever learns has all the time they want.
        if (player is { IsABot: false, AutoPlay: false } && !Kind.IsTutorial) turnTimer_ = After(time + Settings.TurnGrace, () => PlayForSlow(player));
    }

    private void PlayForSlow(LocalGamePlayer player)
    {
        IsTimeOut = true;
        room_.PlayFor(player);
        IsTimeOut = false;
        if (room_.IsActive() && player.Index >= 0) SetAutoPlay(player, true);
    }

    private void SetAutoPlay(LocalGamePlayer player, bool on)
    {
        room_.AIManager.SetAutoPlay(player, on);
        // Its clock starts anew.
        awaited_ = null;
        messenger_.SendAutoPlay(player);
    }

    /// <summary>Lets a player who is back play on in place of the computer.</summary>
    private void TakeOver(Guest guest)
    {
        if (guest.Seat.AutoPlay && room_.IsActive()) SetAutoPlay(guest.Seat, false);
    }

    internal void Receive(GameLine line, JSONNode message)
    {
        if (!guests_.TryGetValue(line.Pid, out var guest) || guest.Line != line) return;
        var mp = message[PacketConstants.HEADER.MESSAGE_PARAMS];
        switch (message[PacketConstants.HEADER.MESSAGE_ID].Text)
        {
            case InGameAction.Id: Act(guest, mp); break;
            case SocialMessagePacket.Id: Chat(guest, mp["SMS"][0].Text); break;
            case FriendRequestPacket.Id: messenger_.Hear(guest.Player.Pid, mp); break;
            case PlayerKickPacket.Id: Kick(guest, mp["PI"].Text); break;
            case PowerupHelpQueryPacket.Id: room_.ProcessPowerupHelpQueryPacket(new(guest.Seat.Index)); break;
            case ClosePacket.Id:
                var (answer, exit) = (new CloseConnectionAckPacket { gameExitType = mp["ETG"].Int }, new GameExitData());
                if (State == RoomState.ACTIVE && guest.Seat.Index >= 0) TellOfLoss(guest.Player.Pid, exit);
                // Told when it's true: the client may look for another table at once.
                if (exit.recoverCoinMeta != null) answer.gameExitData = exit;
                try
                {
                    Leave(guest.Player.Pid);
                    messenger_.AddFeatures(guest.Player.Pid, answer);
                }
                finally { server_.SendBalances(line, answer); }
                break;
        }
    }

    private void Act(Guest guest, JSONNode mp)
    {
        if (mp["PT"].Kind != JSONKind.Number) return;
        switch ((PlayerAction)mp["PT"].Int)
        {
            case PlayerAction.PawnMove: Move(guest, mp["IN"].Int, mp["PPI"].Int); break;
            case PlayerAction.DiceRoll: Roll(guest, mp["PUI"].Text.ToPower()); break;
            case PlayerAction.SendGift: Give(guest, mp["RD"].Text, mp["GU"].Text, mp["GA"].Bool); break;
            case PlayerAction.ViewProfile: ShowProfile(guest, mp["IN"].Int); break;
            case PlayerAction.PurchaseDone: TakePurchase(guest); break;
            case PlayerAction.BlockUser: server_.Talk.Mute(guest.Player.Pid, mp["PI"].Text, mp["UB"].Bool); break;
            case PlayerAction.GameStart: StartPrivateGame(guest, mp["NB"].Int); break;
            case PlayerAction.AutoPlayOff: TakeOver(guest); break;
            case PlayerAction.Reinitialize:
                messenger_.SendState(guest.Seat);
                TellHeldRoll(guest);
                break;
            case PlayerAction.RematchRequest: AskForRematch(guest, mp["CAO"].Int == (int)InGameCommunicationAddOn.AUDIO_CHAT); break;
            case PlayerAction.RematchAccept: AnswerRematch(guest, true); break;
            case PlayerAction.RematchDecline: AnswerRematch(guest, false); break;
            case PlayerAction.Like: Like(guest, mp["PD"].Text); break;
            case PlayerAction.ReplaceWithBot: AnswerReplacement(guest, mp["RWB"].Bool); break;
            case PlayerAction.Reroll: RollAgain(guest); break;
            case PlayerAction.GamePrefUpdate: ChooseRerolls(guest, mp["RRE"].Bool); break;
            case PlayerAction.FeatureActivate when mp["AT"].Text is var game && (game.Length == 0 || game == Instance): RenewPerks(guest); break;
            case PlayerAction.PowerupSelect: OfferDice(guest); break;
            case PlayerAction.InGameFeature:
                messenger_.Answer(guest.Player.Pid, mp["IGFK"].Text, JSONNode.ParseOrNone(mp["GFPD"].Text));
                guest.Player = server_.Players.Find(guest.Player.Pid) ?? guest.Player;
                break;
            default: messenger_.Hear(guest.Player.Pid, mp); break;
        }
    }

    private bool IsTurnOf(Guest guest, GameStateEnum state) =>
        room_.IsActive() && room_.State.GetCurrentActiveUser() == guest.Seat && room_.State.GameStateEnum == state;

    private void Roll(Guest guest, Powers power)
    {
        if (!IsTurnOf(guest, GameStateEnum.WAITING_FOR_ROLL_ACTION)) return;
        TakeOver(guest);
        // Two dice have been paid for when they were offered.
        if (guest.Seat.OfferedDice.Count == 0 && (!HasPowerUp(guest, power) || power >= Powers.MULTIROLL1 || !Buy(guest, "power-up " + power)))
            power = Powers.NONE;
        room_.ProcessMessage(guest.Player.Pid, new DiceRollActionPacket(guest.Seat.Index, power.Id()));
    }

    /// <param name="seat">The seat whose pawn it is: the own one or, at the end of a team game, the partner's.</param>
    private void Move(Guest guest, int seat, int pawn)
    {
        // A move also says that the roll stands.
        if (!IsTurnOf(guest, GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION) && !IsTurnOf(guest, GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET)
            || !room_.CanMove(guest.Seat, seat, pawn))
            return;
        TakeOver(guest);
        room_.ProcessMessage(guest.Player.Pid, new PawnMoveActionPacket(seat, pawn, 0));
    }

    private void Kick(Guest host, string pid)
    {
        if (!Kind.IsPrivate || host.Player.Pid != HostPid || pid == HostPid || !IsOpen || !guests_.TryGetValue(pid, out var guest)) return;
        Dismiss(guest);
        Leave(pid);
    }

    /// <summary>Counts a like: everybody can like each of the others once a game, when it is over.</summary>
    private void Like(Guest guest, string pid)
    {
        if (room_.IsActive() || pid == guest.Player.Pid || !players_.Any(player => player.Pid == pid) || server_.Friends.AreApart(guest.Player.Pid, pid))
            return;
        if (!likes_.TryGetValue(pid, out var from)) likes_[pid] = from = [];
        if (from.Add(guest.Player.Pid)) messenger_.SendLikes(pid, from.Count);
    }

    private void ShowProfile(Guest guest, int seat)
    {
        var player = room_.State.SeatedPlayers[seat];
        // Who is home has given the seat back, and is still seen there.
        if (player == null && room_.RankVector.Find(result => result.Index == seat && result.Rank > 0) is { } home)
        {
            player = room_.CreateNewPlayer(home.UserId, home.Name);
            player.SetIndex(seat);
        }
        if (player != null) messenger_.SendProfile(guest.Seat, player, server_.Players.Find(player.Pid));
    }
}
