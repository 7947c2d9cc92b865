#!/usr/bin/env node
import { connect } from 'node:net';

// The program itself is but a mouth and ears: the call programs live with the simulated desktop (`call-programs.ts`),
// so that they outlast a helper that dies. When they break the line off, the program dies of it.
const line = connect(Number(process.env.SIMULATED_SOFTPHONES), '127.0.0.1');
process.stdin.pipe(line).pipe(process.stdout);
line.on('end', () => process.exit());
