if (args is ["road", .. var way]) return Road.Run(way);
if (args is ["tables", .. var rest]) return await Tables.Run(rest);
if (args is ["board", .. var rule]) return BoardFrames.Run(rule.FirstOrDefault("classic"));
BenchmarkDotNet.Running.BenchmarkSwitcher.FromAssembly(typeof(Road).Assembly).Run(args);
return 0;
