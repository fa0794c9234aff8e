if (args is ["tables", .. var rest]) return await Tables.Run(rest);
if (args is ["board", .. var rule]) return BoardFrames.Run(rule.FirstOrDefault("classic"));
BenchmarkDotNet.Running.BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args);
return 0;
