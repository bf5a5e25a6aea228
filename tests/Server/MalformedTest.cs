using System.Collections;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Whatever comes in is answered or refused. Nothing that is missing, too large or from elsewhere breaks a rule open.</summary>
public sealed class MalformedTest
{
    private const int c_Times = 40;
    private readonly Random m_Random = new(7);
    private readonly int[] m_Numbers;
    private readonly string[] m_Names;
    private readonly byte[] m_Player;

    public MalformedTest()
    {
        World.Load(ContentFolder.Path);
        var player = new Player(1, World.NewPlayer());
        Furnished.Stages(player, 2);
        Furnished.Street(player, 10);
        Feature.Answer(player, MessageTypes.IdOf<Stage.C_STAGE_MAP>(), new Stage.C_STAGE_MAP { StageId = 101, ElfIds = { player.Data.Elfs[0].ElfId } }.ToByteArray());
        m_Player = player.Record().ToByteArray();
        m_Names = ["", "?", "99999999999", .. player.Island.Items.Concat(player.Street.Items).Select(static item => item.ItemId), .. player.Data.Elfs.Select(static elf => elf.ElfId),
            .. StageLevel.Of(player).Board.Items.Select(static item => item.ItemId)];
        m_Numbers =
        [
            0, 1, 2, 3, 4, 5, -1, 100, int.MaxValue, int.MinValue, 1_000_000_000,
            .. player.Data.Tiles.Take(30).SelectMany(static tile => new[] { tile.X ?? 0, tile.Y ?? 0 }),
            .. player.Island.Items.Concat(player.Street.Items).Select(static item => (int)item.ConfigId).Distinct(),
            .. player.Data.Elfs.Select(static elf => elf.ConfigId ?? 0).Distinct(), .. IdsOfTables()
        ];
    }

    [Fact]
    public void Every_request_is_answered_or_refused()
    {
        Dictionary<string, string> faults = [];
        foreach (var type in MessageTypes.Ids.Select(MessageTypes.RequestOf).OfType<Type>().Distinct().OrderBy(static type => type.Name, StringComparer.Ordinal))
        {
            for (int i = 0; i < c_Times; i++)
            {
                var request = (IMessage)Activator.CreateInstance(type)!;
                // The first one is empty.
                if (i > 0)
                {
                    Fill(request, 0);
                }
                try
                {
                    Feature.Answer(new Player(1, PlayerData.Parser.ParseFrom(m_Player)), MessageTypes.IdOf(type), request.ToByteArray());
                }
                catch (Refused)
                {
                }
                catch (Exception error)
                {
                    string place = error.StackTrace!.Split('\n').First(static line => line.Contains("Vantry.Server.", StringComparison.Ordinal)).Trim();
                    faults.TryAdd($"{error.GetType().Name} {place}", $"{type.Name} {request}");
                }
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults.Select(static fault => $"{fault.Key}: {fault.Value}")));
    }

    // Some of each: requests name products, tasks, buildings and much else.
    private static IEnumerable<int> IdsOfTables() =>
        from table in typeof(Tables).GetProperties()
        let rows = table.PropertyType.GetProperty("DataList")?.GetValue(table.GetValue(World.Tables)) as IEnumerable
        where rows != null
        from row in rows.Cast<object>().Take(3)
        let id = row.GetType().GetProperties().FirstOrDefault(static column => column.GetIndexParameters().Length == 0)?.GetValue(row)
        where id is int
        select (int)id;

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
        int number = m_Numbers[m_Random.Next(m_Random.Next(2) == 0 ? 11 : m_Numbers.Length)];
        var wrapped = field.FieldType == FieldType.Message && field.MessageType.File.Name == "google/protobuf/wrappers.proto" ? field.MessageType.FindFieldByNumber(1).FieldType : field.FieldType;
        switch (wrapped)
        {
            case FieldType.Message:
                var message = field.MessageType.Parser.ParseFrom(ByteString.Empty);
                if (depth < 4)
                {
                    Fill(message, depth + 1);
                }
                return message;
            case FieldType.String:
                return m_Names[m_Random.Next(m_Names.Length)];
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
