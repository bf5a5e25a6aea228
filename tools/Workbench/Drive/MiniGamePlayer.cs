using System.Numerics;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Plays the minigames as well as possible.</summary>
public sealed class MiniGamePlayer(Hand hand)
{
    private const int c_MaxFrames = 60 * 120;
    private const int c_TowerHeight = 9;
    private const float c_Countdown = 3;
    private const float c_TurnSeconds = 0.75f;

    private static readonly Vector2 s_Anywhere = new(0.5f, 0.4f);

    /// <summary>A point on the screen, for games in which any will do.</summary>
    public static Vector2 Anywhere => s_Anywhere * new Vector2(Screen.Width, Screen.Height);

    public static MiniGameFormBase? OpenGame =>
        GameEntry.UI.GetUIGroup(UIGroupId.Default).Forms.OfType<MiniGameFormBase>().FirstOrDefault();

    /// <summary>Plays the open game, and notes the result.</summary>
    public void Play()
    {
        hand.Wait(c_Countdown);
        switch (OpenGame)
        {
            case FlopMiniGameForm:
                FindPairs();
                break;
            case FindDiffMiniGameForm:
                FindWanted();
                break;
            case AudioMiniGameForm:
                HitRings();
                break;
            case FindElfMiniGameForm:
                FindElf();
                break;
            case BuildMiniGameForm:
                BuildTower();
                GiveUp();
                break;
            case JigsawMiniGameForm:
                PlacePieces();
                break;
            case YuanBaoMiniGameForm:
                CatchTreasure();
                break;
        }

        hand.WaitForNode(nameof(MiniGameSettlementForm));
        hand.Wait(1);
        hand.Tap("BtnConfirm");
        hand.Wait(1);
    }

    public void FindPairs()
    {
        // The cards lie face up for a moment.
        hand.Wait(1);
        foreach (var card in FindNodes<FlopMiniGameFormCard>().OrderBy(static card => card.ConfigId).ToArray())
        {
            hand.TapAt(Hand.ScreenPointOf(card));
            hand.Wait(c_TurnSeconds);
        }
    }

    public void FindWanted()
    {
        foreach (var target in FindNodes<FindDiffMiniGameFormListItem>())
        {
            foreach (
                var copy in FindNodes<FindDiffMiniGameFormGridItem>()
                    .Where(item => item.ConfigId == target.ConfigId)
                    .Take(target.NeedNum)
                    .ToArray()
            )
            {
                hand.TapAt(Hand.ScreenPointOf(copy));
            }
        }
    }

    public void HitRings() =>
        PlayUntilOver(() =>
        {
            if (FindNodes<AudioMiniGameFormCircle>().Exists(static ring => ring.Available && ring.GetCircleScale() is > 0.47f and < 0.58f))
            {
                hand.TapAt(Anywhere);
            }
        });

    public void FindElf() =>
        PlayUntilOver(() =>
        {
            var bush = FindNodes<FindElfMiniGameFormItem>()
                .Find(static bush => bush.Children.Any(static node => node.Name == nameof(UIEntityAnchoring)));
            if (bush != null && FindNodes<Button>().Exists(button => button.Parent == bush && button.IsEnabled))
            {
                hand.Wait(0.3f);
                hand.TapAt(Hand.ScreenPointOf(bush));
                hand.Wait(0.3f);
            }
        });

    /// <summary>Drops each crate above the last one, until the tower is high enough.</summary>
    public void BuildTower()
    {
        PlayUntil(
            static () => FindNodes<BuildMiniGameFormPaPa>().Count > c_TowerHeight || IsOver,
            () =>
            {
                var hanging = FindNodes<BuildMiniGameFormPaPa>().Find(static piece => piece.Parent!.Name != "m_PaPaContainer");
                if (hanging != null && MathF.Abs(hanging.ToWorld(default).X) < 4)
                {
                    hand.TapAt(Anywhere);
                }
            }
        );
        hand.Wait(0.5f);
    }

    public void PlacePieces()
    {
        var board = FindNodes<JigsawMiniGameFormBoard>()[0];
        var pieces = FindNodes<JigsawMiniGameFormItem>();
        int columns = board.Columns;
        int rows = pieces.Count / columns;
        var tray = (ScrollView)hand.WaitForNode("m_Adapter");
        foreach (var item in pieces)
        {
            // The tray closes up after each piece.
            hand.RunFrame();
            LayoutBox.Refresh(tray);
            tray.Offset = Math.Clamp(item.AnchoredPosition.X - 300, 0, tray.MaxOffset);
            hand.RunFrame();
            int id = item.Piece.Id;
            var cell = new Vector2((id % columns + 0.5f) / columns - 0.5f, (id / columns + 0.5f) / rows - 0.5f) * board.Size;
            hand.Drag(Hand.ScreenPointOf(item), Screen.FromUI(board.ToWorld(cell)), 0.2f);
        }
    }

    public void CatchTreasure()
    {
        var basin = hand.WaitForNode("m_Basin");
        int held = 0;
        PlayUntilOver(() =>
        {
            var next = FindNodes<YuanBaoMiniGameFormFallObject>()
                .FindAll(static thing => thing.Type != FallObjectType.Bad && thing.AnchoredPosition.Y > -400)
                .MinBy(static thing => thing.AnchoredPosition.Y);
            float way = (next?.AnchoredPosition.X ?? basin.AnchoredPosition.X) - basin.AnchoredPosition.X;
            int side = MathF.Abs(way) < 20 ? 0 : MathF.Sign(way);
            if (side == held)
            {
                return;
            }

            Input.Release(0, default);
            if (side != 0)
            {
                Input.Press(0, new Vector2((0.5f + side * 0.27f) * Screen.Width, Anywhere.Y));
            }

            held = side;
        });
        Input.Release(0, default);
    }

    /// <summary>Opens the game's pause and gives up.</summary>
    public void GiveUp()
    {
        if (!IsOver)
        {
            hand.Tap("BtnPauseGame");
            hand.Wait(c_TurnSeconds);
            hand.Tap("BtnCancel");
        }
    }

    private static bool IsOver => Hand.Find(nameof(MiniGameSettlementForm)) != null;

    private void PlayUntilOver(Action play) => PlayUntil(static () => IsOver, play);

    private void PlayUntil(Func<bool> isOver, Action play)
    {
        for (int frame = 0; !isOver(); frame++)
        {
            if (frame > c_MaxFrames)
            {
                throw new TimeoutException($"{OpenGame?.Name} never ends.");
            }

            play();
            hand.RunFrame();
        }
    }

    /// <summary>All nodes of a type in the open forms.</summary>
    public static List<T> FindNodes<T>()
        where T : UINode
    {
        List<T> all = [];
        Roots.UI.GetAllInChildren(all);
        return all;
    }
}
