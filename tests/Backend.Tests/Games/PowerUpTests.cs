namespace Duzu.Backend.Tests;

public sealed class PowerUpTests : IDisposable
{
    private readonly GameWorld world_ = new();
    private readonly ScriptedClient player_, other_;

    public PowerUpTests()
    {
        (player_, other_) = (world_.NewPlayer(), world_.NewPlayer());
        player_.IsIdle = true;
    }

    public void Dispose() => world_.Dispose();

    private long Cash => world_.Players.Find(player_.Pid)!.Cash;

    private void Begin(bool rerolls = false)
    {
        foreach (var client in new[] { player_, other_ })
        {
            var join = new RoomJoinPacket(client.Pid, "", client.Receipt, (int)RuleType.CLASSIC, (int)GameType.TYPE_1v1, betAmount: 100);
            join.MP.PGP.RRE = rerolls;
            client.Say(join);
        }
        AwaitRoll();
    }

    private void AwaitRoll() => world_.PassUntil(() =>
    {
        if (player_.HasTurn && !player_.Me.IsInDiceRoll) player_.TakeTurn();
        return player_.HasTurn && player_.Me.IsInDiceRoll;
    });

    private DiceRollAckPacket Roll(string power)
    {
        AwaitRoll();
        player_.Say(new DiceRollActionPacket(player_.Me.Index, power));
        return player_.Last<DiceRollAckPacket>();
    }

    [Fact]
    public void A_power_up_is_paid_rolled_and_seen_by_everybody()
    {
        Begin();
        Assert.Equal((5, 1, 2, 50), (player_.Me.PowerupCount, player_.Me.PowerupPrice, player_.Me.NextPowerupPrice, player_.Me.Cash));
        var (left, cash) = (5, 50);
        foreach (var (power, faces) in new[] { ("4", new[] { 4, 5, 6 }), ("3", [1, 2, 3]), ("1", [2, 4, 6]), ("2", [1, 3, 5]), ("4", [4, 5, 6]) })
        {
            var roll = Roll(power);
            Assert.Contains(roll.DiceRoll, faces);
            (left, cash) = (left - 1, cash - (6 - left));
            Assert.Equal((power, left, cash, (long)cash), (roll.PowerupId, player_.Me.PowerupCount, player_.Me.Cash, Cash));
            Assert.Equal((power, roll.DiceRoll), (other_.Last<DiceRollAckPacket>().PowerupId, other_.Last<DiceRollAckPacket>().DiceRoll));
        }
        // The game has no more, there is none of that name, and a second tap isn't a second roll.
        Assert.Equal("0", Roll("4").PowerupId);
        Assert.Equal("0", Roll("5").PowerupId);
        Assert.Equal(35, Cash);
    }

    [Fact]
    public void What_somebody_buys_and_puts_on_during_a_game_is_there_at_once()
    {
        Begin();
        world_.Change(() => world_.Service<Purses>().Add(player_.Pid, "test", coins: 700, cash: 9));
        player_.Say(new PurchaseDoneActionPacket("pack", player_.Game!.RoomId, player_.Game.InstanceId));
        var purse = player_.Last<PurchaseUpdatePacket>();
        Assert.Equal((player_.Pid, 5600, 59), (purse.Pid, purse.AmountInHand, purse.Gems));
        Assert.DoesNotContain(other_.Heard, packet => packet is PurchaseUpdatePacket);

        var die = Catalogue.Shipped.All.First(item => item is { Kind: "dice", Id: not "default" });
        world_.Change(() => world_.Service<Items>().Add(player_.Pid, die));
        world_.Change(() => Assert.True(world_.Service<Items>().Equip(player_.Pid, die)));
        world_.AtOnce(() => world_.Server.ShowLooks(player_.Pid));
        foreach (var client in new[] { player_, other_ })
        {
            var looks = client.Last<EquippedAssetUpdatePacket>();
            Assert.Equal((player_.Pid, die.Id, 1), (looks.Pid, looks.QuestAssetUsed["dice"], looks.Levels["dice"]));
        }
    }

    [Fact]
    public void Who_cannot_pay_rolls_as_always()
    {
        world_.Spend(player_, cash: 49);
        Begin();
        Assert.Equal("4", Roll("4").PowerupId);
        Assert.Equal("0", Roll("4").PowerupId);
        Assert.Equal(0, Cash);
    }

    [Fact]
    public void A_link_that_is_cut_behind_the_tap_costs_the_price_once()
    {
        Begin();
        world_.AtOnce(() =>
        {
            player_.Say(new DiceRollActionPacket(player_.Me.Index, "4"));
            world_.Cut(player_);
        });
        var back = world_.Connect(player_.Pid);
        back.IsIdle = true;
        back.ComeBack(player_.Game!);
        Assert.Equal((49, 4, 2), (back.Me.Cash, back.Me.PowerupCount, back.Me.PowerupPrice));
        Assert.Equal(49, Cash);
        Assert.Equal("4", other_.Last<DiceRollAckPacket>().PowerupId);
    }

    [Fact]
    public void What_was_paid_in_a_game_that_a_crash_ended_comes_back()
    {
        Begin();
        Roll("4");
        Assert.Equal(49, Cash);
        world_.Restart();
        Assert.Equal((50, 5000), (Cash, world_.CoinsOf(player_)));
    }

    [Fact]
    public void Of_two_dice_the_player_takes_one()
    {
        world_.Earn(player_, xp: 100);
        Begin();
        player_.Say(new PowerupSelectPacket(player_.Pid, "6"));
        player_.Say(new PowerupSelectPacket(player_.Pid, "6"));
        OfferedDice[] Heard(ScriptedClient client) =>
            [.. client.Heard.OfType<InGameFeatureAckPacket>().Where(packet => packet.FeatureKey == OfferedDice.FeatureKey)
                .Select(packet => Engine.Records.Read<OfferedDice>(packet.FeatureData!))];
        var offer = Heard(player_)[^1].ByPower;
        Assert.Equal(49, Cash);
        Assert.Equal(["6", "7"], offer.Keys.Order());
        Assert.NotEqual(offer["6"], offer["7"]);
        Assert.All(Heard(other_), seen => Assert.Equal((player_.Me.Index, 0), (seen.Index, seen.Dice.Count)));

        // Whoever comes back chooses from the same.
        world_.Cut(player_);
        var back = world_.Connect(player_.Pid);
        back.IsIdle = true;
        back.ComeBack(player_.Game!);
        Assert.Equal(offer, back.Game!.PowerupDiceMeta);
        back.Say(new DiceRollActionPacket(back.Me.Index, "7"));
        Assert.Equal(("7", offer["7"]), (back.Last<DiceRollAckPacket>().PowerupId, back.Last<DiceRollAckPacket>().DiceRoll));
        Assert.Equal(49, Cash);
    }

    [Fact]
    public void A_roll_can_be_taken_back_for_a_while()
    {
        world_.Earn(player_, xp: 100);
        Begin(rerolls: true);
        var seen = other_.Heard.OfType<DiceRollAckPacket>().Count();
        player_.Say(new DiceRollActionPacket(player_.Me.Index, "0"));
        Assert.Single(player_.Heard.OfType<SelfRollAckPacket>());
        Assert.Equal(seen, other_.Heard.OfType<DiceRollAckPacket>().Count());
        // Rolling again without paying isn't possible.
        player_.Say(new DiceRollActionPacket(player_.Me.Index, "0"));
        Assert.Single(player_.Heard.OfType<SelfRollAckPacket>());
        for (var tap = 0; tap < 2; tap++) player_.Say(new RerollAction());
        Assert.Equal(DiceRollType.REROLL_USED, other_.Last<DiceRollAckPacket>().diceRollType);
        Assert.Equal(49, Cash);

        AwaitRoll();
        player_.Say(new DiceRollActionPacket(player_.Me.Index, "0"));
        var held = player_.Last<SelfRollAckPacket>().DiceRoll;
        // Whoever has lost track is told of it again.
        var before = player_.Heard.Count;
        player_.Say(new ReinitializePacket());
        Assert.Equal(held, Assert.Single(player_.Heard.Skip(before).OfType<SelfRollAckPacket>()).DiceRoll);
        world_.PassUntil(() => player_.Heard.Skip(before).OfType<DiceRollAckPacket>().Any());
        Assert.Equal((held, DiceRollType.REROLL_TIMED_OUT), (player_.Last<DiceRollAckPacket>().DiceRoll, player_.Last<DiceRollAckPacket>().diceRollType));
        Assert.Equal(49, Cash);
    }
}
