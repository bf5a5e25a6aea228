using System.Collections;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Random requests are answered or refused. Missing, huge and unknown values never cause another exception.</summary>
public sealed class MalformedRequestsTest
{
    private const int c_Times = 20;
    private const int c_RequestsPerPlayer = 5000;
    private readonly Random m_Random = new(7);
    private readonly int[] m_Numbers;
    private readonly string[] m_Names;
    private readonly byte[] m_Player;
    private readonly string[] m_Elves;
    private readonly string[] m_Houses;
    private readonly CommonMap.COORD[] m_Places;

    // The ids of each table, by the table's name.
    private readonly Dictionary<string, int[]> m_Ids = [];

    public MalformedRequestsTest()
    {
        TestTime.Reset();
        World.Load(ContentFolder.Path);
        var player = new Player(1, World.NewPlayerData());
        LateGame.WinStagesBefore(player, 2);
        LateGame.PrepareStreet(player, 10);
        Feature.Answer(
            player,
            MessageTypes.IdOf<Stage.C_STAGE_MAP>(),
            new Stage.C_STAGE_MAP { StageId = 101, ElfIds = { player.Data.Elfs[0].ElfId } }.ToByteArray()
        );
        m_Player = player.GetSaveData().ToByteArray();
        m_Elves = [.. player.Data.Elfs.Select(static elf => elf.ElfId)];
        m_Houses = [.. player.Street.Items.Select(static item => item.ItemId)];
        m_Places =
        [
            .. player.Island.Items.Concat(StageLevel.Of(player).Board.Items).Select(static item => item.Coord).OfType<CommonMap.COORD>(),
        ];
        foreach (var table in typeof(Tables).GetProperties())
        {
            if (
                table.PropertyType.GetProperty("DataMap")?.GetValue(table.GetValue(World.Tables)) is IDictionary { Keys: var keys }
                && keys.OfType<int>().ToArray() is { Length: > 0 } ids
            )
            {
                m_Ids[table.Name[2..].ToUpperInvariant()] = ids;
            }
        }

        foreach (
            var (name, table) in new[]
            {
                ("CONFIG", "ITEMDEF"),
                ("TASK", "TASKDEF"),
                ("STAGE", "STAGELIST"),
                ("DESTINATION", "TRAVELDESTINATION"),
                ("AREA", "TRAVELAREA"),
                ("ITEM", "HOMEITEMDEF"),
            }
        )
        {
            m_Ids[name] = m_Ids[table];
        }

        m_Names =
        [
            "",
            "?",
            "99999999999",
            .. m_Houses,
            .. m_Elves,
            .. player.Island.Items.Select(static item => item.ItemId),
            .. StageLevel.Of(player).Board.Items.Select(static item => item.ItemId),
        ];
        m_Numbers =
        [
            0,
            1,
            2,
            3,
            4,
            5,
            -1,
            100,
            int.MaxValue,
            int.MinValue,
            1_000_000_000,
            900001,
            900002,
            .. player.Data.Tiles.Take(30).SelectMany(static tile => new[] { tile.X ?? 0, tile.Y ?? 0 }),
            .. player.Island.Items.Concat(player.Street.Items).Select(static item => (int)item.ConfigId).Distinct(),
            .. player.Data.Elfs.Select(static elf => elf.ConfigId ?? 0).Distinct(),
            .. m_Ids.Values.SelectMany(static ids => ids.Take(3)),
        ];
    }

    [Fact]
    public void Every_request_is_answered_or_refused()
    {
        Type[] types =
        [
            .. MessageTypes
                .Ids.Select(MessageTypes.RequestOf)
                .OfType<Type>()
                .Distinct()
                .OrderBy(static type => type.Name, StringComparer.Ordinal),
        ];
        Dictionary<string, string> faults = [];
        byte[] before = m_Player;
        Player? player = null;
        for (int i = 0; i < c_Times * types.Length; i++)
        {
            var request = (IMessage)Activator.CreateInstance(types[i % types.Length])!;
            // The first round sends empty requests. The player's changes are kept for the next requests, and from time to time the player is reset.
            if (i >= types.Length)
            {
                Fill(request, 0);
            }

            if (i % c_RequestsPerPlayer == 0)
            {
                before = m_Player;
                player = null;
            }

            player ??= new Player(1, PlayerData.Parser.ParseFrom(before));
            try
            {
                Feature.RunDueEvents(player);
                Feature.Answer(player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());
                before = player.GetSaveData().ToByteArray();
                Assert.DoesNotContain(player.Data.Amounts, static amount => amount.Value < 0);
            }
            catch (Refused)
            {
                player = null;
            }
            catch (Exception error)
            {
                player = null;
                string place = error
                    .StackTrace!.Split('\n')
                    .First(static line => line.Contains("Vantry.", StringComparison.Ordinal))
                    .Trim();
                faults.TryAdd($"{error.GetType().Name} {place}", $"{request.GetType().Name} {request}");
            }
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults.Select(static fault => $"{fault.Key}: {fault.Value}")));
    }

    // Most of the time this is a valid id, because requests with an unknown one are refused too early to find faults.
    private int NumberFor(string field)
    {
        string name = field.EndsWith("Id", StringComparison.Ordinal) ? field[..^2] : field;
        int[]? ids = m_Ids.GetValueOrDefault(name.ToUpperInvariant());
        return m_Random.Next(4) > 0 && ids != null
            ? ids[m_Random.Next(ids.Length)]
            : m_Numbers[m_Random.Next(m_Random.Next(2) == 0 ? 13 : m_Numbers.Length)];
    }

    private string NameFor(string field)
    {
        string[] names =
            field.Contains("elf", StringComparison.OrdinalIgnoreCase) ? m_Elves
            : field.Contains("build", StringComparison.OrdinalIgnoreCase) ? m_Houses
            : m_Names;
        return names[m_Random.Next(names.Length)];
    }

    private void Fill(IMessage message, int depth)
    {
        foreach (var field in message.Descriptor.Fields.InFieldNumberOrder().Where(field => !field.IsMap && m_Random.Next(6) > 0))
        {
            if (!field.IsRepeated)
            {
                field.Accessor.SetValue(message, ValueOf(field, depth));
                continue;
            }

            var list = (IList)field.Accessor.GetValue(message);
            for (int i = m_Random.Next(4); i > 0; i--)
            {
                list.Add(ValueOf(field, depth));
            }
        }
    }

    private object ValueOf(FieldDescriptor field, int depth)
    {
        int number = NumberFor(field.Name);
        var wrapped =
            field.FieldType == FieldType.Message && field.MessageType.File.Name == "google/protobuf/wrappers.proto"
                ? field.MessageType.FindFieldByNumber(1).FieldType
                : field.FieldType;
        switch (wrapped)
        {
            case FieldType.Message:
                var message = field.MessageType.Parser.ParseFrom(ByteString.Empty);
                if (depth < 4)
                {
                    Fill(message, depth + 1);
                }

                if (
                    message.Descriptor.FindFieldByName("x") is { } x
                    && message.Descriptor.FindFieldByName("y") is { } y
                    && m_Random.Next(4) > 0
                )
                {
                    var place = m_Places[m_Random.Next(m_Places.Length)];
                    x.Accessor.SetValue(message, x.FieldType == FieldType.Float ? (object)(float)place.X!.Value : place.X!.Value);
                    y.Accessor.SetValue(message, y.FieldType == FieldType.Float ? (object)(float)place.Y!.Value : place.Y!.Value);
                }

                return message;
            case FieldType.String:
                return NameFor(field.Name);
            case FieldType.Bool:
                return m_Random.Next(2) == 0;
            case FieldType.UInt32:
                return (uint)number;
            case FieldType.Int64:
                return (long)number;
            case FieldType.UInt64:
                return (ulong)number;
            case FieldType.Float:
                return (float)number;
            case FieldType.Double:
                return (double)number;
            case FieldType.Bytes:
                return ByteString.Empty;
            default:
                return number;
        }
    }
}
