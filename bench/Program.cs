// Takes the first argument as the name of a measurement, hands on the words after it and returns
// what the measurement returns as the exit code. A missing number gets a default, while a word
// that is no number throws in int.Parse. Any other arguments go unchanged to BenchmarkDotNet,
// which picks among this assembly's benchmarks.
if (args is ["road", .. var way]) return Road.Run(way);
if (args is ["tables", .. var rest]) return await Tables.Run(rest);
if (args is ["kills", .. var kills])
    return await Kills.Run(int.Parse(kills.ElementAtOrDefault(0) ?? "200"), int.Parse(kills.ElementAtOrDefault(1) ?? $"{Environment.TickCount}"));
if (args is ["week", .. var people]) return Week.Run(int.Parse(people.ElementAtOrDefault(0) ?? "200"), people.ElementAtOrDefault(1));
if (args is ["board", .. var game]) return BoardFrames.Run(game.ElementAtOrDefault(0) ?? "classic", game.ElementAtOrDefault(1) ?? "576x1288");
if (args is [("inventory" or "store" or "friends") and var place, .. var things])
    return InventoryFrames.Run(place, int.Parse(things.ElementAtOrDefault(0) ?? "300"), things.ElementAtOrDefault(1) ?? "720x1280");
if (args is ["lobby", .. var lobby]) return LobbyFrames.Run(int.Parse(lobby.ElementAtOrDefault(0) ?? "40"), lobby.ElementAtOrDefault(1) ?? "720x1280");
BenchmarkDotNet.Running.BenchmarkSwitcher.FromAssembly(typeof(Road).Assembly).Run(args);
return 0;
