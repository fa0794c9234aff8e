Console.WriteLine("Duzu");
