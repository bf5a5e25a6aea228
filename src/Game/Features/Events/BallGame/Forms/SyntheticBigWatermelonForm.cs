/*
 * Lets the player drop balls into a physics board, where two that touch and share a table row are
 * replaced by one of the next row. LoadArchive rebuilds the board from the saved game; then
 * OnUpdate runs the physics, moves the views and counts down to the next held ball, while the
 * touch pad's events aim and drop it. Drops and merges pass through GameSave, which rewrites the
 * saved coordinates and reports the move. m_FruitOf holds the open balls by body and m_Fruits
 * keeps closed ones for reuse, so balls must come and go through SpawnFruit, RemoveFruit and
 * CloseAll.
 */
using Activity;

namespace Vantry.Game;

/// <summary>
/// A game with sleeping elves in a cot. Two of a kind that touch merge into a larger one; the game ends when one lies over the line.
/// </summary>
public sealed partial class SyntheticBigWatermelonForm : UGuiForm
{
    private const int c_Energy = (int)CurrencyType.MatchSuperElevenEnergy;
    private const int c_Points = (int)CurrencyType.MatchSuperElevenPoints;
    /// <summary>
    /// The board's origin is the centre of m_FruitsContainer and y grows upwards: balls roll
    /// between x = -285 and 285 above y = -370, and the held one hangs at y = 330.
    /// </summary>
    private const float c_HalfWidth = 285;
    private const float c_FloorY = -370;
    private const float c_LineY = 250;
    private const float c_TopY = 330;
    private const float c_Unsteadiness = 2;
    private const float c_FirstFruitSeconds = 1;
    private const float c_NextFruitSeconds = 1.5f;
    private const float c_OriginY = 660;
    private const float c_CenterX = 375;

    private static readonly int[] m_FirstFruitsIds = [1, 1, 2, 3, 4];

    /// <summary>
    /// An instance whose Body is null is closed and free for GetFruit; the list itself never
    /// shrinks here.
    /// </summary>
    private readonly List<SyntheticBigWatermelonFormFruits> m_Fruits = [];
    /// <summary>
    /// Leads from a touched body back to its ball. The held ball is in here too, so loops that mean
    /// only the dropped ones must leave it out.
    /// </summary>
    private readonly Dictionary<PhysicsBoard.PhysicsBody, SyntheticBigWatermelonFormFruits> m_FruitOf = [];
    private PhysicsBoard m_Physics = new();
    private UINode m_FruitsContainer = null!;
    private UINode m_AimingAidLine = null!;
    private UINode m_ImgBoundaryLine = null!;
    private Button m_SettlementAnimMask = null!;
    private TouchPad m_TouchpadRect = null!;
    private Text m_TxtBoxNum = null!;
    private Text m_TxtVit = null!;
    private Text m_TxtCurrPoint = null!;
    private Text m_TxtTotalPoint = null!;
    private Text m_TxtStep = null!;
    private Text m_TxtRate = null!;
    /// <summary>
    /// The ball above the cot, or null from a drop until the countdown has brought the next one.
    /// </summary>
    private SyntheticBigWatermelonFormFruits? m_CurrFruit;
    /// <summary>
    /// After LoadArchive this is the same object as in Activity.Archives, so changes made here show
    /// there without copying.
    /// </summary>
    private MERGE_WATERMELON_ARCHIVE_LIST m_CurrArchtive = new();
    private DRSuperElevenRate m_CurrDRSuperElevenRate = null!;
    private Owned? m_GameEnd;
    private bool m_IsHurried;
    /// <summary>
    /// Runs down only while no ball is held. Once it has reached zero or less, nothing spawns until
    /// it is set again.
    /// </summary>
    private float m_NextFruitsCountdown;

    // The finger's position on the pad, also while no elf hangs above the cot.
    private Vector2? m_Finger;

    private static MatchSuperElevenActivity Activity => ActivityMgr.Instance.Get<MatchSuperElevenActivity>();
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        var page = new ScenePage(
            Texts.Get("Function/MatchSuperEleven"),
            Scenery.Parlour with
            {
                Sky = Colors.Rgb(0x7F86CE),
                LowerSky = Colors.Rgb(0xD6CDF4),
                Horizon = Colors.Rgb(0x8E8ACB),
                Ground = Colors.Rgb(0xB98C86),
                HorizonHeight = 250,
            },
            196
        )
        {
            Close = Close,
        };
        BuildCot(page);
        BuildDisplays(page);
        BuildTools(page);
        // While this mask is active, OnUpdate skips the simulation and OnChanged doesn't reload
        // the board. A tap only sets m_IsHurried.
        page.Add(
            new Button("SettlementAnimMask") { Sound = 0 }
                .As(out m_SettlementAnimMask)
                .OnClicked(() => m_IsHurried = true)
                .Stretched()
        );
        return page;
    }

    private void BuildCot(ScenePage page)
    {
        // Board y grows upwards but FromTopLeft counts downwards, so heights are subtracted from
        // the origin: the floor is at 660 + 370 = 1030 and the line at 660 - 250 = 410.
        float floor = c_OriginY - c_FloorY;
        float line = c_OriginY - c_LineY;
        page.Scene.With(
            new Surface("Cot", WeekSurfaces.Cot, 40) { Color = Colors.Rgb(0x8FA0EA) }.FromTopLeft(
                c_CenterX - c_HalfWidth - WeekSurfaces.Post,
                214,
                (c_HalfWidth + WeekSurfaces.Post) * 2,
                floor - 214 + WeekSurfaces.Bed
            ),
            new Surface("Line", WeekSurfaces.Limit)
                .As(out m_ImgBoundaryLine)
                .FromTopLeft(c_CenterX - c_HalfWidth, line - 10, c_HalfWidth * 2, 20),
            new Surface("Aim", WeekSurfaces.Aim)
                .As(out m_AimingAidLine)
                .FromTopLeft(c_CenterX - 4, c_OriginY - c_TopY, 8, floor - c_OriginY + c_TopY),
            Ui.Box(10, 10).Named("Sleepers").As(out m_FruitsContainer).FromCenter(0, c_OriginY - Screen.DesignSize.Y / 2),
            new TouchPad("Touchpad").As(out m_TouchpadRect).FromTopLeft(0, 214, Screen.DesignSize.X, floor - 130)
        );
        // Covers the board from the floor up to the held ball: 330 + 370 = 700 high, with its
        // centre at (330 - 370) / 2 = -20.
        m_FruitsContainer.Add(
            new Surface("EliminateMask", static (canvas, rect, _) => canvas.DrawRoundRect(rect, 20, 20, Pen.Fill(Theme.Plum.Fade(0.5f))))
                .As(out m_EliminateMask)
                .Sized(c_HalfWidth * 2, c_TopY - c_FloorY)
                .AtAnchor(0.5f, 0.5f, 0, (c_TopY + c_FloorY) / 2)
        );
        m_TouchpadRect.Pressed += OnPointerDown;
        m_TouchpadRect.Moved += MoveHeldFruit;
        m_TouchpadRect.Released += OnPointerUp;
    }

    private void BuildDisplays(ScenePage page)
    {
        var energy = Ui.Pill(CurrencyType.MatchSuperElevenEnergy.Picture, "", 50);
        var total = Ui.Pill(CurrencyType.MatchSuperElevenPoints.Picture, "", 50);
        m_TxtVit = energy.GetInChildren<Text>()!;
        m_TxtTotalPoint = total.GetInChildren<Text>()!;
        page.Scene.With(
            new Button("BtnVit")
                .With(energy.Stretched())
                .OnClicked(static () => OpenPropForm(CurrencyType.MatchSuperElevenEnergy))
                .FromTopLeft(20, 24, 150, 50),
            total.FromTopLeft(20, 86, 150, 50),
            new Surface("Pill", PageSurfaces.Pill)
                .FromTopLeft(255, 112, 240, 82)
                .With(
                    Ui.Text("", Role.Heading, 0.5f).As(out m_TxtCurrPoint).Stretched(0, 30, 0, 4),
                    Ui.Text("", Role.Tiny, 0.5f).As(out m_TxtStep).Stretched(0, 8, 0, 50)
                ),
            new RoundButton(CurrencyType.MatchSuperElevenBox.Picture, "", Theme.Buy)
                .Named("BtnBox")
                .As(out RoundButton box)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.OpenMatchSuperElevenBoxForm))
                .FromTopLeft(640, 106),
            new RoundButton("HUD/help", Texts.Get("UI/MatchSuperEleven/WhoIsWho"), Theme.Calm)
                .Named("BtnIllustrated")
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.SyntheticBigWatermelonFruitGuideForm))
                .FromTopLeft(532, 106),
            new RoundButton("UserInfo/help", "", Theme.PaperLine, 56)
                .Named("BtnTip")
                .OnClicked(MatchSuperElevenActivity.OpenRules)
                .FromTopLeft(184, 106)
        );
        m_TxtBoxNum = box.Label;
    }

    /// <summary>
    /// The Scored and Changed handlers have to be removed in OnClose, or the activity would go on
    /// calling a closed form and add them again at the next opening.
    /// </summary>
    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Activity.Scored += Refresh;
        WhileOpen.Subscribe<CurrencyUpdateEventArgs>(_ => RefreshPurses());
        // If moves were lost with the connection, the game continues from the server's state.
        Activity.Changed += OnChanged;
        RefreshPurses();
        LoadArchive();
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        if (m_SettlementAnimMask.ActiveSelf)
        {
            return;
        }

        // Merges add and remove entries of m_FruitOf, so they have to be over before the loop
        // below enumerates it. The views then show the places after this step.
        m_Physics.Simulate(elapseSeconds);
        foreach (var fruit in m_FruitOf.Values)
        {
            fruit.SyncWithBody();
        }

        if (m_CurrFruit == null && m_NextFruitsCountdown > 0)
        {
            m_NextFruitsCountdown -= elapseSeconds;
            if (m_NextFruitsCountdown <= 0)
            {
                // The id was chosen and saved earlier, so reopening the form brings the same ball
                // and not a new random one.
                m_CurrFruit = SpawnFruit(m_CurrArchtive.NextElevenBallId, new Vector2(0, c_TopY), isHeld: true, isPopping: true);
                MoveLine(0);
                // If the finger already rests on the pad, no new press will come. Calling the
                // handler puts the ball over the finger at once and also checks whether the game
                // is over.
                if (m_Finger is { } place)
                {
                    OnPointerDown(place);
                }
            }
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        Activity.Scored -= Refresh;
        Activity.Changed -= OnChanged;
        m_GameEnd?.End();
        m_SettlementAnimMask.ActiveSelf = false;
        m_Finger = null;
        if (!isShutdown)
        {
            CloseAll();
        }

        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// Reloads only if Archives no longer holds the game on the board, as after ReadGames has
    /// filled it anew. Other changes of the activity leave the running board alone.
    /// </summary>
    private void OnChanged()
    {
        if (
            Activity.IsPlayable
            && !m_SettlementAnimMask.ActiveSelf
            && Activity.Archives.GetValueOrDefault(m_CurrArchtive.MultiplierId) != m_CurrArchtive
        )
        {
            LoadArchive();
        }
    }

    /// <summary>
    /// Takes the bodies off the current board, so it must run before m_Physics is replaced. Closed
    /// instances are skipped because they have no body to remove.
    /// </summary>
    private void CloseAll()
    {
        m_FruitOf.Clear();
        m_CurrFruit = null;
        foreach (var fruit in m_Fruits.Where(static fruit => fruit.Body != null))
        {
            fruit.OnClose(m_Physics);
        }
    }

    private void LoadArchive()
    {
        CloseAll();
        m_Physics = new PhysicsBoard();
        m_Physics.Stepped += OnStepped;
        // Each block is given by its centre and full size, and its inner face lies on the edge of
        // the cot: the floor's top is at -420 + 50 = -370, the right wall's left side at 335 - 50
        // = 285. The walls reach from y = -500 to 1100, well above the held ball.
        m_Physics.AddGround(new Vector2(0, c_FloorY - 50), new Vector2(900, 100));
        m_Physics.AddGround(new Vector2(-c_HalfWidth - 50, 300), new Vector2(100, 1600));
        m_Physics.AddGround(new Vector2(c_HalfWidth + 50, 300), new Vector2(100, 1600));
        m_SettlementAnimMask.ActiveSelf = false;
        m_AimingAidLine.ActiveSelf = false;
        ShowEliminateMask(false);
        ShowSwitchView(false);
        var games = Activity.Archives;
        m_CurrDRSuperElevenRate = Tables.DTSuperElevenRate.GetOrDefault(Activity.CurrModeId) ?? Tables.DTSuperElevenRate.DataList[0];
        int mode = m_CurrDRSuperElevenRate.ID;
        // A new game is put into Archives at once, so that answers to its moves find it there and
        // OnChanged sees the same object.
        m_CurrArchtive = games.TryGetValue(mode, out var game)
            ? game
            : games[mode] = new MERGE_WATERMELON_ARCHIVE_LIST { MultiplierId = mode };
        m_TxtRate.Value = $"×{m_CurrDRSuperElevenRate.Rate}";
        RefreshPoints();
        // Balls whose id is missing from the table are left out, since SpawnFruit needs their row.
        foreach (var ball in m_CurrArchtive.CoordList.Where(static ball => Tables.DTElevenBall.GetOrDefault(ball.Id) != null))
        {
            // Reads what GameSave wrote: "12.5,-300" becomes x = 12.5 and y = -300. Both numbers
            // must be there.
            float[] place = [.. ball.Coord.Split(',').Select(static each => float.Parse(each, CultureInfo.InvariantCulture))];
            SpawnFruit(ball.Id, new Vector2(place[0], place[1]), isHeld: false, isPopping: false);
        }

        // Zero means that no next ball has been chosen. This has to come after the loop above,
        // because choosing one calls GameSave, which rebuilds CoordList from the board and would
        // empty it if the saved balls weren't there yet.
        if (m_CurrArchtive.NextElevenBallId == 0)
        {
            RandomNextElevenBallId();
        }

        m_NextFruitsCountdown = c_FirstFruitSeconds;
    }

    private SyntheticBigWatermelonFormFruits SpawnFruit(int id, Vector2 place, bool isHeld, bool isPopping)
    {
        var fruit = GetFruit();
        fruit.OnOpen(m_Physics, Tables.DTElevenBall[id], place, isHeld, isPopping);
        // OnOpen has just created the body, so the ball can be registered only now. Without this
        // entry it would be neither moved, merged nor saved.
        m_FruitOf[fruit.Body!] = fruit;
        // Elves can still merge while the player chooses one for the pin, and the new one has to react to taps as well.
        fruit.IsPressTarget = m_EliminateMask.ActiveSelf;
        // A newly created view is added behind the mask in the list of children, so the mask is
        // moved to the end again.
        m_EliminateMask.SetAsLastSibling();
        return fruit;
    }

    /// <summary>
    /// The result still counts as free until OnOpen gives it a body, so a second call before that
    /// would return the same instance.
    /// </summary>
    private SyntheticBigWatermelonFormFruits GetFruit()
    {
        if (m_Fruits.Find(static fruit => fruit.Body == null) is not { } fruit)
        {
            m_Fruits.Add(fruit = m_FruitsContainer.Add(new SyntheticBigWatermelonFormFruits(OnClickFruit)));
        }

        return fruit;
    }

    private void RemoveFruit(SyntheticBigWatermelonFormFruits fruit)
    {
        // OnClose sets Body to null, so the entry has to be removed while the key is still known.
        m_FruitOf.Remove(fruit.Body!);
        fruit.OnClose(m_Physics);
    }

    private void OnPointerDown(Vector2 place)
    {
        // Stored before the early return, since OnUpdate needs the place when a ball appears under
        // a resting finger.
        m_Finger = place;
        if (m_CurrFruit is not { } waiting || m_SwitchView.ActiveSelf)
        {
            return;
        }

        PlayUISound(SoundId.BallDrop);
        // The game is over if the upper edge of a dropped ball reaches the line: with radius 40 at
        // y = 215 it is at 255, over 250. This is checked when a ball is to be aimed and not
        // during the simulation, so one that only bounces past the line ends nothing. The held
        // ball hangs above the line and is left out.
        if (m_FruitOf.Values.Any(fruit => fruit != waiting && fruit.Body!.Place.Y + fruit.DRElevenBall!.Radius >= c_LineY))
        {
            // With no held ball, moving or lifting the finger has no further effect.
            m_CurrFruit = null;
            GameOver(waiting.DRElevenBall!.ID);
            return;
        }

        MoveHeldFruit(place);
    }

    private void MoveHeldFruit(Vector2 place)
    {
        m_Finger = place;
        if (m_CurrFruit is { Body: { } body, DRElevenBall: { } row } && !m_SwitchView.ActiveSelf)
        {
            // The finger's place goes from the pad's coordinates through world coordinates to the
            // container's. The limits keep the whole ball between the walls: with radius 40, x
            // stays within -245 and 245.
            float x = Math.Clamp(
                m_FruitsContainer.ToLocal(m_TouchpadRect.ToWorld(place)).X,
                row.Radius - c_HalfWidth,
                c_HalfWidth - row.Radius
            );
            body.Place = new Vector2(x, c_TopY);
            MoveLine(x);
        }
    }

    private void OnPointerUp()
    {
        m_Finger = null;
        // The energy is checked last, so its tip appears only if a ball would really have been
        // dropped. If there isn't enough, the ball stays held and can be tried again.
        if (
            m_TouchpadRect.WasInterrupted
            || m_CurrFruit is not { } dropped
            || m_SwitchView.ActiveSelf
            || !GameResourceMgr.SatisfyResourceNum(c_Energy, m_CurrDRSuperElevenRate.Rate, isShowTip: true)
        )
        {
            return;
        }

        m_AimingAidLine.ActiveSelf = false;
        // Whoever taps on at the same place would build a tower of them up to the line: no hand is that steady.
        dropped.Body!.Place += new Vector2(c_Unsteadiness * (2 * Random.Shared.NextSingle() - 1), 0);
        dropped.Body.IsKinematic = false;
        // Saved while the ball is still m_CurrFruit: its id goes along as the dropped one, and the
        // coordinates leave it out. The save in RandomNextElevenBallId comes after the field is
        // cleared and includes it.
        GameSave(BallRules.Drop, dropped.DRElevenBall!.ID, new ItemNumGroup(c_Energy, m_CurrDRSuperElevenRate.Rate));
        m_CurrFruit = null;
        m_NextFruitsCountdown = c_NextFruitSeconds;
        RandomNextElevenBallId();
        m_CurrArchtive.StepCount++;
        RefreshPoints();
    }

    private void RandomNextElevenBallId()
    {
        // While StepCount is below 5 it is the index into the fixed list. From then on each id
        // from 1 to LargestToDrop is equally likely; the + 1 is needed because Next excludes its
        // upper bound.
        m_CurrArchtive.NextElevenBallId =
            m_CurrArchtive.StepCount < m_FirstFruitsIds.Length
                ? m_FirstFruitsIds[m_CurrArchtive.StepCount]
                : Random.Shared.Next(1, BallRules.LargestToDrop + 1);
        GameSave(BallRules.Next, 0);
    }

    // Merges one pair at a time, since the result may touch a third elf of its kind.
    private void OnStepped()
    {
        // Ends by itself, since each merge leaves one ball fewer on the board.
        while (TryMergePair()) { }
    }

    // Merges two elves of a kind that touch. Returns false if there are none.
    private bool TryMergePair()
    {
        foreach (var fruit in m_FruitOf.Values)
        {
            if (FindMergePartner(fruit) is { } partner)
            {
                // The merge changes m_FruitOf, so this enumeration can't go on. Returning at once
                // lets OnStepped start a new one.
                OnSynthetic(fruit, partner);
                return true;
            }
        }

        return false;
    }

    private SyntheticBigWatermelonFormFruits? FindMergePartner(SyntheticBigWatermelonFormFruits fruit)
    {
        // The row with the highest ID has no successor and never merges. This relies on IDs that
        // run from 1 without gaps, so that the number of rows equals the last ID. The held ball is
        // kinematic and doesn't merge either.
        if (fruit.DRElevenBall is { } row && row.ID < Tables.DTElevenBall.DataList.Count && !fruit.Body!.IsKinematic)
        {
            foreach (var body in fruit.Body.Touched)
            {
                // Walls, floor and bodies already removed are not in m_FruitOf and are passed
                // over.
                if (!body.IsKinematic && m_FruitOf.GetValueOrDefault(body) is { } other && other.DRElevenBall == row)
                {
                    return other;
                }
            }
        }

        return null;
    }

    private void OnSynthetic(SyntheticBigWatermelonFormFruits one, SyntheticBigWatermelonFormFruits other)
    {
        // ID and middle must be taken before RemoveFruit, which clears row and body. Balls at (10,
        // -300) and (50, -280) give a new one at (30, -290).
        int id = one.DRElevenBall!.ID + 1;
        var place = (one.Body!.Place + other.Body!.Place) / 2;
        RemoveFruit(one);
        RemoveFruit(other);
        var fruit = SpawnFruit(id, place, isHeld: false, isPopping: true);
        // Comes after SpawnFruit, so that the saved coordinates hold the new ball instead of the
        // two old ones.
        GameSave(BallRules.Merge, id);
        PlayMergeEffect(fruit);
    }

    private void PlayMergeEffect(SyntheticBigWatermelonFormFruits fruit)
    {
        var color = fruit.DRElevenBall!.Color;
        if (Effects.PlayInForm("MiniGame/FruitExplosionEff", m_FruitsContainer, fruit.Body!.Place) is { } burst)
        {
            burst.Particles.Tint = new SKColor((byte)color.X, (byte)color.Y, (byte)color.Z);
        }

        PlayUISound(SoundId.BallMerge);
    }

    /// <summary>
    /// Drops and merges go to the activity, which waits for an answer and may add points. A newly
    /// chosen ball is only sent as GAME_SAVE2, without waiting. A swap does both, as it also
    /// changes the next ball.
    /// </summary>
    private void GameSave(int type, int ballId, ItemNumGroup? price = null)
    {
        m_CurrArchtive.CoordList.Clear();
        // The held ball is left out because it is saved as NextElevenBallId; otherwise it would
        // come back twice. Coordinates keep two decimals and a point in any language, as the comma
        // separates x and y: 12.346 becomes "12.35".
        m_CurrArchtive.CoordList.AddRange(
            m_FruitOf
                .Values.Where(fruit => fruit != m_CurrFruit)
                .Select(static fruit => new MERGE_WATERMELON_COORD_LIST
                {
                    Id = fruit.DRElevenBall!.ID,
                    Coord = string.Create(CultureInfo.InvariantCulture, $"{fruit.Body!.Place.X:0.##},{fruit.Body.Place.Y:0.##}"),
                })
        );
        if (type != BallRules.Next)
        {
            Activity.GameSave(m_CurrArchtive.MultiplierId, type, m_CurrArchtive.CoordList, ballId, price);
            RefreshPurses();
        }

        if (type is BallRules.Next or BallRules.Swap)
        {
            GameEntry.WebSocket.SendAsync(
                new C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2
                {
                    MultiplierId = m_CurrArchtive.MultiplierId,
                    ElevenBallId = m_CurrArchtive.NextElevenBallId,
                    CoordList = { m_CurrArchtive.CoordList },
                }
            );
        }
    }

    private void MoveLine(float x)
    {
        m_AimingAidLine.ActiveSelf = true;
        // Turns the board's x into the left edge of the line, which is 8 wide: x = 0 gives 375 - 4
        // = 371.
        m_AimingAidLine.AnchoredPosition = m_AimingAidLine.AnchoredPosition with { X = c_CenterX - 4 + x };
    }

    private void Refresh()
    {
        RefreshPurses();
        RefreshPoints();
    }

    private void RefreshPurses()
    {
        m_TxtVit.Value = GameResourceMgr.GetResourceNumText(c_Energy);
        m_TxtTotalPoint.Value = GameResourceMgr.GetResourceNumText(c_Points);
        m_TxtBoxNum.Value = $"×{GameResourceMgr.GetResourceNumText((int)CurrencyType.MatchSuperElevenBox)}";
        RefreshTools();
    }

    /// <summary>
    /// The bonus depends on StepCount, so this has to run after a drop has been counted.
    /// </summary>
    private void RefreshPoints()
    {
        m_TxtCurrPoint.Value = GameUtility.ConversionUnitOfQuantity(m_CurrArchtive.Points, 4);
        m_TxtStep.Value = Texts.Get(
            "UI/MatchSuperEleven/DropsBonus",
            m_CurrArchtive.StepCount,
            BallRules.ScoreFactor(Tables.DTGlobalConstant.Data, m_CurrArchtive.StepCount).ToString("0.#", CultureInfo.InvariantCulture)
        );
    }
}
