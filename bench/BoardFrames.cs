/// <summary>
/// "dotnet run -c Release --project bench -- board [classic|bolt|rush|dash] [1600x1000]": plays a game against three computer players, draws every
/// frame on the processor at the size of a window, and says what the frames of each step cost.
/// </summary>
public static class BoardFrames
{
    private const double FramesOfGame = 60 * 240;

    // Compiled for good from the start: the loop would otherwise be compiled in the middle of a frame, and measured with it.
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static int Run(string rule, string size)
    {
        using var drawn = new DrawnScreen(size);
        var screen = new TestStage(drawn.Stage);
        drawn.Stage.Advance(1);
        var user = new UserModel();
        user.userData_.pid = "me";
        UserController.Instance.SetCurrentUser(user);
        GameController.Instance.TryLocalRoomJoin(rule == "dash" ? RuleType.DASH_DEATH : Enum.Parse<RuleType>(rule, true),
            rule == "dash" ? GameType.TYPE_1v1 : GameType.TYPE_4p, 1, rule == "dash" ? 1 : 3, new(0, 0, 255));
        screen.Until(() => GameController.Instance.Game?.IsActive() == true && ActionController.Instance.componentHolder_ != null);

        var costs = new Dictionary<string, List<double>>();
        var worst = new List<(double Cost, int Frame, string Step)>();
        var garbage = new List<long>();
        for (var frame = 0; frame < FramesOfGame && !PopupController.Instance.IsAnyPopupActive(); frame++)
        {
            if (frame % 20 == 0) Tap(screen);
            var step = ActionController.Instance.CurrentActionName;
            var before = GC.GetAllocatedBytesForCurrentThread();
            var cost = drawn.Draw();
            worst.Add((cost, frame, step));
            garbage.Add(GC.GetAllocatedBytesForCurrentThread() - before);
            // The first second draws every picture for the first time.
            if (frame > 60) (costs.TryGetValue(step, out var list) ? list : costs[step] = []).Add(cost);
        }
        Console.WriteLine($"{"step",-28}{"frames",8}{"mean",8}{"99 %",8}{"worst",8}  ms");
        foreach (var (step, list) in costs.Append(new("all", [.. costs.Values.SelectMany(c => c)])).OrderBy(c => c.Value.Average()))
        {
            list.Sort();
            Console.WriteLine($"{(step.Length > 0 ? step : "(waiting)"),-28}{list.Count,8}{list.Average(),8:0.00}{list[list.Count * 99 / 100],8:0.00}{list[^1],8:0.00}");
        }
        Console.WriteLine("worst frames: " + string.Join(", ",
            worst.Skip(60).OrderByDescending(w => w.Cost).Take(12).Select(w => $"{w.Cost:0.0} at {w.Frame} ({w.Step})")));
        garbage.Sort();
        Console.WriteLine($"garbage: {garbage[garbage.Count / 2] / 1e3:0.0} KB in a usual frame, {garbage.Average() / 1e3:0.0} KB on average");
        return 0;
    }

    private static void Tap(TestStage screen)
    {
        if (ActionController.Instance.componentHolder_ is not { } table || GameController.Instance.Game is not { } game) return;
        if (table.PawnManager.GetAllPawns().Find(pawn => pawn.isActive) is { } pawn) screen.Tap(pawn.Frame.Position);
        else if (table.PlayerController.GetPlayerComponent(game.CurrentIndex) is { DiceRef: { CanTap: true, IsRunning: true, isRolling_: false } dice })
            screen.Tap(dice.Frame.Position);
    }
}
