// node tools/element_table.mjs PACKAGE > data/PeriodicTable/Elements.xml
// Places the elements of the periodic table. Numbers, symbols and masses come from the npm package "chemical-elements" 2.3.3
// (MIT licence), unpacked in the folder PACKAGE; families, states of matter and newer masses are our own lists.
import { pathToFileURL } from 'node:url';

const { elements } = await import(pathToFileURL(`${process.argv[2]}/lib/src/index.js`));

const families = {
    Alkali: 'Li Na K Rb Cs Fr',
    AlkalineEarth: 'Be Mg Ca Sr Ba Ra',
    Transition: 'Sc Ti V Cr Mn Fe Co Ni Cu Zn Y Zr Nb Mo Tc Ru Rh Pd Ag Cd Hf Ta W Re Os Ir Pt Au Hg Rf Db Sg Bh Hs Mt Ds Rg Cn',
    OtherMetals: 'Al Ga In Sn Tl Pb Bi Po Nh Fl Mc Lv',
    Metalloids: 'B Si Ge As Sb Te',
    Nonmetals: 'H C N O P S Se',
    Halogens: 'F Cl Br I At Ts',
    NobleGases: 'He Ne Ar Kr Xe Rn Og',
    Lanthanides: 'La Ce Pr Nd Pm Sm Eu Gd Tb Dy Ho Er Tm Yb Lu',
    Actinides: 'Ac Th Pa U Np Pu Am Cm Bk Cf Es Fm Md No Lr',
};
const newerMasses = { S: 32.06, Se: 78.971, Mo: 95.95, Yb: 173.045 };  // weighed anew since the package was made
const states = { Gas: 'H N O F Cl He Ne Ar Kr Xe Rn', Liquid: 'Br Hg' };  // where it is 20 °C warm
const lastKnownState = 99;  // of what comes later nobody has ever seen a piece

const listWith = (lists, symbol) => Object.keys(lists).find((name) => lists[name].split(' ').includes(symbol));

// The period begins with the first element after a noble gas. What would stand between groups 2 and 4 of the last two
// periods has rows of its own below the table.
const nobleGases = [0, 2, 10, 18, 36, 54, 86, 118];
function place(number) {
    const period = nobleGases.findIndex((last) => number <= last);
    const column = number - nobleGases[period - 1], left = nobleGases[period] - number;
    const inner = period > 5 && column > 2 && column < 18;
    const group = number === 2 ? 18 : inner ? 0 : column > 2 || number === 1 ? (number === 1 ? 1 : 18 - left) : column;
    return { period, group, x: inner ? column - 9.5 : group - 9.5, y: inner ? -1.9 - period : 0.5 - period };
}

const groups = {};
const join = (group, name) => (groups[group] ??= []).push(name);
const lines = elements.map(({ number, symbol, mass: knownMass }) => {
    const mass = newerMasses[symbol] ?? knownMass;
    const name = `Element_${String(number).padStart(3, '0')}${symbol}`;
    const { period, group, x, y } = place(number);
    const family = listWith(families, symbol);
    const state = number > lastKnownState ? '' : `state="${listWith(states, symbol) ?? 'Solid'}" `;
    join(family, name);
    join(`Period${period}`, name);
    if (group) join(`Group${group}`, name);
    join('All', name);
    return `  <object use="PeriodicTable/Element" name="${name}" position="${x} ${y} 0">` +
        `<PeriodicToken table="../Table"/><ElementFacts ${mass ? `mass="${Number(mass.toFixed(3))}" ` : ''}${state}family="${family}"/>` +
        `<object name="Body"><object name="Tile_Cube_Face"><MeshRenderer material="PeriodicTable/${family}"/></object></object></object>`;
});
const groupLine = (name) => `    <object name="${name}"><TokenGroup selectColor="#2B4351" ${name === 'All' ? '' : 'others="../All" '}` +
    `tokens="${groups[name].map((element) => `../../${element}`).join('; ')}"/></object>`;
const count = (last, name) => Array.from({ length: last }, (_, i) => `${name}${i + 1}`);
const groupNames = ['All', ...Object.keys(families), ...count(7, 'Period'), ...count(18, 'Group')];

console.log(['<!-- The periodic table, made by tools/element_table.mjs. -->', '<object name="Elements">',
    '  <object name="Table" rotation="-90 0 0"><PeriodicTable cubeCode="Cube"/></object>', ...lines,
    '  <object name="Groups">', ...groupNames.map(groupLine), '  </object>', '</object>'].join('\n'));
